import {memo} from 'react';

import {type BlockSetting, QxBlocksRenderContext} from './context';
import type {QxBlock} from './model';
import {ContainerBlock} from './views/layout';

/** Draws a list of blocks in one column. */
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
