import {View} from 'react-native';

import {Markdown} from '@/components/markdown';
import {isChannelMentions} from '@/components/markdown/inline/channel_mention';
import {ShowMore} from '@/components/show_more';
import {type ScreenName, Screens} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import {device} from '@/platform/device';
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
  /** 0 leaves each part its own width. */
  layoutWidth: number;
  searchPatterns?: SearchPattern[];
  translation?: PostTranslation;
};

export function Message({post, highlight, translation, ...place}: MessageProps) {
  const styles = getStyles(useTheme());
  const {mentionKeys, highlightKeys} = usePostConfig().viewer;
  const {channel_mentions: channelMentions, unsafe_links: unsafeLinks} = propsOf(post);

  const value = getPostTranslatedMessage(post.message, translation);
  const style = [device.isDesk() && styles.lines, isPostPendingOrFailed(post) && styles.dimmed];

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
 * It fits into half of any screen, so that nothing has to watch its height: few lines, and nothing but text and code, of
 * which only the first lines show.
 */
function isSurelyShort(message: string) {
  return message.length <= 200 && message.split('\n').length <= 7 && !/!\[|latex|[|$]|# /i.test(message);
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  // A fixed line height would cut off headings and pictures in the text.
  text: {...typography('Body', 200), lineHeight: undefined, color: theme.centerChannelColor},
  // Longer ones lose the reader's eye on its way back.
  lines: {maxWidth: 880},
  dimmed: {opacity: 0.75},
}));
