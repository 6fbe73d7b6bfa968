import {memo} from 'react';

import {type BlockSetting, QxBlocksRenderContext} from './context';
import type {QxBlock} from './model';
import {ContainerBlock} from './views/layout';

export const BlockRenderer = memo(function BlockRenderer({
  blocks,
  setting,
}: {
  blocks: QxBlock[];
  setting: BlockSetting;
}) {
  return (
    <QxBlocksRenderContext value={setting}>
      <ContainerBlock content={blocks} />
    </QxBlocksRenderContext>
  );
});
