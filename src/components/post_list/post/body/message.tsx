import {View} from 'react-native';

import {Markdown} from '@/components/markdown';
import {isChannelMentions} from '@/components/markdown/inline/channel_mention';
import {ShowMore} from '@/components/show_more';
import {type ScreenName, Screens} from '@/constants/screens';
import {readableWidth} from '@/constants/view';
import type {PostModel} from '@/database/models/post';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {PostTranslation} from '@/types/post';
import {
  getPostTranslatedMessage,
  imagesOf,
  isEdited,
  isFromBot,
  isFromPlugin,
  isFromWebhook,
  isPostEphemeral,
  isPostPendingOrFailed,
  propsOf,
} from '@/utils/post';
import type {SearchPattern} from '@/utils/search_terms';

import {usePostConfig} from '../../post_config';

export type MessageProps = {
  post: PostModel;
  location: ScreenName;
  highlight: boolean;
  isReplyPost: boolean;
  /** With 0, each part of the message chooses its own width. */
  layoutWidth: number;
  searchPatterns?: SearchPattern[];
  translation?: PostTranslation;
};

export function Message({post, highlight, translation, ...place}: MessageProps) {
  const styles = getStyles(useTheme());
  const {mentionKeys, highlightKeys} = usePostConfig().viewer;
  const {channel_mentions: channelMentions, unsafe_links: unsafeLinks} = propsOf(post);

  const value = getPostTranslatedMessage(post.message, translation);
  const style = [readableWidth(), isPostPendingOrFailed(post) && styles.dimmed];

  const text = (
    <Markdown
      {...place}
      value={value}
      baseTextStyle={styles.text}
      postId={post.id}
      channelId={post.channelId}
      channelMentions={isChannelMentions(channelMentions) ? channelMentions : undefined}
      imagesMetadata={imagesOf(post)}
      mentionKeys={mentionKeys}
      highlightKeys={highlightKeys}
      isEdited={isEdited(post)}
      isSearchResult={place.location === Screens.SEARCH}
      isUnsafeLinksPost={Boolean(unsafeLinks)}
      allowInlineActions={!isPostEphemeral(post) && (isFromBot(post) || isFromWebhook(post) || isFromPlugin(post))}
    />
  );
  return isSurelyShort(value) ? (
    <View style={style}>{text}</View>
  ) : (
    <ShowMore windowShare={0.5} highlight={highlight} style={style}>
      {text}
    </ShowMore>
  );
}

/**
 * Whether a message certainly fits into half of any screen, so that its height need not be measured: it has few lines,
 * and holds only text and code blocks, which show only their first lines.
 */
function isSurelyShort(message: string) {
  return message.length <= 200 && message.split('\n').length <= 7 && !/!\[|latex|[|$]|# /i.test(message);
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  // A fixed line height would cut off headings and pictures in the text.
  text: {...typography('Body', 200), lineHeight: undefined, color: theme.centerChannelColor},
  dimmed: {opacity: 0.75},
}));
