import {memo} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {switchToChannelById} from '@/actions/remote/channel_switch';
import {fetchAndSwitchToThread} from '@/actions/remote/thread';
import {useFriendlyDate} from '@/components/dates/friendly_date';
import {FormattedText} from '@/components/formatted_text';
import {Badge} from '@/components/labels/badge';
import {RemoveMarkdown} from '@/components/markdown/remove_markdown';
import {spokenText} from '@/components/markdown/spoken_text';
import {spokenReplies} from '@/components/post_list/post/spoken_post';
import {PressArea} from '@/components/press/press_area';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {TranslateIcon} from '@/components/translate_icon';
import {PostTypes} from '@/constants/post';
import {Screens} from '@/constants/screens';
import {useObserved, useObservedAll, useRecord} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import type {PostModel} from '@/database/models/post';
import type {ThreadModel} from '@/database/models/thread';
import {observeChannel, observeIsChannelAutotranslated} from '@/database/queries/channel';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observePost} from '@/database/queries/post';
import {observeUser} from '@/database/queries/user';
import {useServer, useServerUrl} from '@/database/server_context';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {device} from '@/platform/device';
import {callHeadlineOf} from '@/plugins/calls/call_post';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography, withStandIn} from '@/theme/typography';
import {getPostTranslatedMessage, getPostTranslation, postText, postUserDisplayName} from '@/utils/post';
import {cutText} from '@/utils/text';

import {ThreadFooter} from './item_footer';

const PREVIEW_LENGTH = 150;

const messages = defineMessages({
  deleted: {id: 'threads.deleted', defaultMessage: 'Original Message Deleted'},
  unread: {id: 'threads.unread_replies', defaultMessage: 'Unread replies'},
});

export const ThreadItem = memo(function ThreadItem({thread}: {thread: ThreadModel}) {
  const {database} = useServer();
  useRecord(thread);
  const post = useObserved(() => observePost(database, thread.id), [database, thread.id]);
  return post ? <Row thread={thread} post={post} /> : null;
});

function Row({thread, post}: {thread: ThreadModel; post: PostModel}) {
  const intl = useIntl();
  const {locale} = intl;
  const {serverUrl, database} = useServer();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {channel, author, isAutotranslated, overridesName} =
    useObservedAll(
      () => ({
        channel: observeChannel(database, post.channelId),
        author: observeUser(database, post.userId),
        isAutotranslated: observeIsChannelAutotranslated(database, post.channelId),
        overridesName: observeConfigBooleanValue(database, 'EnablePostUsernameOverride'),
      }),
      [database, post.channelId, post.userId],
    ) ?? {};
  const repliedAt = useFriendlyDate(thread.lastReplyAt);
  const open = () => fetchAndSwitchToThread(serverUrl, thread.id);
  const showOptions = () => navigateToScreen(Screens.THREAD_OPTIONS, {threadId: thread.id});
  if (!channel) {
    return null;
  }

  const isDeleted = post.deleteAt > 0;
  const name = postUserDisplayName(post, author, overridesName, locale);
  const translation = isAutotranslated && post.type === '' ? getPostTranslation(post, locale) : undefined;
  const written = post.type === PostTypes.CUSTOM_CALLS ? intl.formatMessage(callHeadlineOf(post)) : postText(post);
  const message = getPostTranslatedMessage(written, translation);
  const label = [
    name,
    repliedAt,
    isDeleted ? intl.formatMessage(messages.deleted) : spokenText(message),
    spokenReplies(intl, thread.replyCount),
    (thread.unreadReplies > 0 || thread.unreadMentions > 0) && intl.formatMessage(messages.unread),
  ];
  return (
    <TouchFeedback
      type='native'
      role='article'
      accessibilityLabel={label.filter(Boolean).join(', ')}
      underlayColor={changeOpacity(theme.buttonBg, 0.08)}
      onPress={open}
      onLongPress={showOptions}
      style={styles.row}
      testID={`global_threads.thread_item.${thread.id}`}
    >
      <View style={styles.marks}>
        <UnreadMark mentions={thread.unreadMentions} replies={thread.unreadReplies} />
      </View>
      <View style={styles.body}>
        <View style={styles.line}>
          {isDeleted ? (
            <FormattedText {...messages.deleted} numberOfLines={1} style={styles.deleted} />
          ) : (
            <Text numberOfLines={1} style={styles.author}>
              {name}
            </Text>
          )}
          {translation?.state === 'ready' && <TranslateIcon translationState='ready' />}
          {name !== channel.displayName && <ChannelLabel channel={channel} />}
          <Text style={styles.time}>{repliedAt}</Text>
        </View>
        {!isDeleted && message !== '' && <Preview message={message} />}
        <ThreadFooter thread={thread} author={author} channelId={channel.id} />
      </View>
    </TouchFeedback>
  );
}

function UnreadMark({mentions, replies}: {mentions: number; replies: number}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  if (mentions > 0) {
    return <Badge type='Small' value={mentions} isOnCenterBg style={styles.mentions} testID='thread_item.mentions' />;
  }
  return replies > 0 && <View style={styles.dot} testID='thread_item.unread_dot' />;
}

function ChannelLabel({channel}: {channel: ChannelModel}) {
  const serverUrl = useServerUrl();
  const styles = getStyles(useTheme());
  const open = () => switchToChannelById(serverUrl, channel.id);
  return (
    <PressArea onPress={open} style={styles.chip}>
      {({pressed, hovered}) => (
        <Text numberOfLines={1} style={[styles.channel, (pressed || hovered) && styles.pressedChannel]}>
          {channel.displayName}
        </Text>
      )}
    </PressArea>
  );
}

function Preview({message}: {message: string}) {
  return (
    <RemoveMarkdown
      value={cutText(message, PREVIEW_LENGTH)}
      baseStyle={getStyles(useTheme()).message}
      numberOfLines={2}
      enableChannelLink
      enableCodeSpan
      enableEmoji
      enableHardBreak
      enableSoftBreak
      separateHeading
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {
    flexDirection: 'row',
    paddingTop: 16,
    paddingRight: 16,
    paddingBottom: 6,
    borderBottomWidth: 1,
    borderBottomColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  marks: {width: 30, height: 24, alignItems: 'center', justifyContent: 'center'},
  mentions: {
    position: 'relative',
    top: 0,
    left: 0,
    alignSelf: 'center',
    minWidth: 18,
    height: 18,
    borderWidth: 0,
    paddingHorizontal: 0,
    fontSize: 10,
    lineHeight: 18,
  },
  dot: {width: 8, height: 8, borderRadius: 4, backgroundColor: theme.sidebarTextActiveBorder},
  body: {flex: 1},
  // In larger letters, the three would leave each other no room.
  line: {
    flexDirection: 'row',
    flexWrap: device.textScale > 1 ? 'wrap' : 'nowrap',
    alignItems: 'center',
    columnGap: 8,
    marginBottom: 6,
  },
  author: {...typography('Body', 200, 'SemiBold'), flexShrink: 1, color: theme.centerChannelColor},
  deleted: {
    ...typography('Body', 200),
    flexShrink: 1,
    fontFamily: withStandIn('OpenSans-Italic'),
    color: changeOpacity(theme.centerChannelColor, 0.8),
  },
  chip: {
    flexShrink: 1,
    maxWidth: '50%',
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 4,
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  channel: {...typography('Body', 25, 'SemiBold'), textTransform: 'uppercase', color: theme.centerChannelColor},
  pressedChannel: {color: theme.buttonBg},
  time: {
    ...typography('Body', 50),
    flexShrink: 0,
    marginLeft: 'auto',
    color: changeOpacity(theme.centerChannelColor, 0.8),
  },
  message: {...typography('Body', 200), color: theme.centerChannelColor},
}));
