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

  /** Without it no image is drawn. */
  imagesMetadata?: Record<string, PostImage | undefined>;
  isReplyPost?: boolean;
  layoutWidth?: number;
  layoutHeight?: number;

  /** Makes buttons of the "qxaction" links of a post. */
  allowInlineActions?: boolean;
  qxBlocksActionCookie?: string;
  integrationFormat?: string;

  /** Switches off links, channel links, hashtags, images and formulas. */
  isUnsafeLinksPost?: boolean;
  disableAtChannelMentionHighlight?: boolean;
  /** Unless given, the gallery is off where there is no `location`. */
  disableGallery?: boolean;

  // These draw their kind as plain text.
  disableAtMentions?: boolean;
  disableChannelLink?: boolean;
  disableHashtags?: boolean;
  disableHeading?: boolean;
  disableLinks?: boolean;

  // These leave their kind out, with its content.
  disableBlockQuote?: boolean;
  disableCodeBlock?: boolean;
  disableTables?: boolean;
};

/** All that decides how the nodes of a message are drawn. */
export type RenderOptions = MarkdownProps & MarkdownSettings & {theme: Theme};
