import type {StyleProp, TextStyle} from 'react-native';

import type {ScreenName} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import type {PostImage} from '@/types/post';

import type {ChannelMentions} from './inline/channel_mention';
import type {MarkdownSettings} from './settings';
import type {TransformOptions} from './transforms/transform';

export type MarkdownProps = Omit<TransformOptions, 'serverUrl'> & {
  value?: string;
  baseTextStyle?: StyleProp<TextStyle>;

  location?: ScreenName;
  channelId?: string;
  postId?: string;
  channelMentions?: ChannelMentions;
  isSearchResult?: boolean;
  onLinkLongPress?: (url: string) => void;

  /** If missing, no image is drawn. */
  imagesMetadata?: Record<string, PostImage | undefined>;
  isReplyPost?: boolean;
  layoutWidth?: number;
  layoutHeight?: number;

  /** Draws the "qxaction" links of a post as buttons. */
  allowInlineActions?: boolean;
  qxBlocksActionCookie?: string;
  integrationFormat?: string;

  /** Disables links, channel links, hashtags, images and formulas. */
  isUnsafeLinksPost?: boolean;
  disableAtChannelMentionHighlight?: boolean;
  /** By default, the gallery is disabled if there is no `location`. */
  disableGallery?: boolean;

  // These options draw their kind of node as plain text.
  disableAtMentions?: boolean;
  disableChannelLink?: boolean;
  disableHashtags?: boolean;
  disableHeading?: boolean;
  disableLinks?: boolean;

  // These options leave out their kind of node with all its content.
  disableBlockQuote?: boolean;
  disableCodeBlock?: boolean;
  disableTables?: boolean;
};

/** All that decides how the nodes of a message are drawn. */
export type RenderOptions = MarkdownProps & MarkdownSettings & {theme: Theme};
