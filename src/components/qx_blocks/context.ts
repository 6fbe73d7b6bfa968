import {createContext, use} from 'react';

import type {MarkdownProps} from '@/components/markdown/props';
import type {ScreenName} from '@/constants/screens';
import type {PostMetadata} from '@/types/post';

export type BlockAction = {actionId: string; selectedOption?: string; query?: Record<string, string>; cookie?: string};

/** The values that all blocks of one tree share. */
export type BlockSetting = {
  channelId: string;
  postId: string;
  location: ScreenName;
  imagesMetadata?: PostMetadata['images'];
  /** Sent with the action links in texts, because these do not use `onAction`. */
  inlineMarkdownActions?: Pick<MarkdownProps, 'qxBlocksActionCookie' | 'integrationFormat'>;
  onAction: (action: BlockAction) => Promise<unknown>;
};

export const QxBlocksRenderContext = createContext<BlockSetting | undefined>(undefined);

/** The inner width of the nearest container, once it is measured. */
export const QxBlocksLayoutWidthContext = createContext<number | undefined>(undefined);

export function useBlockSetting(): BlockSetting {
  const setting = use(QxBlocksRenderContext);
  if (!setting) {
    throw new Error('A block is drawn outside a BlockRenderer');
  }
  return setting;
}
