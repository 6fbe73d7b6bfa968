import {type ReactNode, useState} from 'react';
import {useWindowDimensions, View} from 'react-native';
import Animated from 'react-native-reanimated';

import {Markdown} from '@/components/markdown';
import {isChannelMentions} from '@/components/markdown/inline/channel_mention';
import {ShowMoreButton} from '@/components/show_more/button';
import {useShowMoreAnimatedStyle} from '@/components/show_more/use_show_more';
import {type ScreenName, Screens} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {PostTranslation} from '@/types/post';
import {
  getPostTranslatedMessage,
  isEdited,
  isFromBot,
  isFromPlugin,
  isFromWebhook,
  isPostEphemeral,
  isPostPendingOrFailed,
  metadataOf,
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

  return (
    <Collapsible highlight={highlight} isDimmed={isPostPendingOrFailed(post)}>
      <Markdown
        {...place}
        value={translation?.state === 'ready' ? getPostTranslatedMessage(post.message, translation) : post.message}
        baseTextStyle={styles.text}
        postId={post.id}
        channelId={post.channelId}
        channelMentions={isChannelMentions(channelMentions) ? channelMentions : undefined}
        imagesMetadata={metadataOf(post).images}
        mentionKeys={mentionKeys}
        highlightKeys={highlightKeys}
        isEdited={isEdited(post)}
        isSearchResult={place.location === Screens.SEARCH}
        isUnsafeLinksPost={Boolean(unsafeLinks)}
        allowInlineActions={!isPostEphemeral(post) && (isFromBot(post) || isFromWebhook(post) || isFromPlugin(post))}
      />
    </Collapsible>
  );
}

/** Cuts off what is higher than about half the window, until the reader opens it. */
function Collapsible({highlight, isDimmed, children}: {highlight: boolean; isDimmed: boolean; children: ReactNode}) {
  const styles = getStyles(useTheme());
  const maxHeight = Math.round(useWindowDimensions().height * 0.5 + 54);
  const [isOpen, setIsOpen] = useState(false);
  // Short messages, which are nearly all, leave it unset and so are not drawn again after their layout.
  const [height, setHeight] = useState<number>();
  const limit = useShowMoreAnimatedStyle(height, maxHeight, isOpen);

  return (
    <View>
      <Animated.View style={[styles.window, limit]}>
        <View
          style={isDimmed && styles.dimmed}
          onLayout={({nativeEvent: {layout}}) => setHeight(layout.height > maxHeight ? layout.height : undefined)}
        >
          {children}
        </View>
      </Animated.View>
      {height !== undefined && (
        <ShowMoreButton highlight={highlight} showMore={!isOpen} onPress={() => setIsOpen(!isOpen)} />
      )}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  // A fixed line height would cut off headings and pictures in the text.
  text: {...typography('Body', 200), lineHeight: undefined, color: theme.centerChannelColor},
  window: {overflow: 'hidden'},
  dimmed: {opacity: 0.5},
}));
