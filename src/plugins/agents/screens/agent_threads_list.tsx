import {defineMessages, useIntl} from 'react-intl';
import {FlatList, Text, View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {fetchAndSwitchToThread} from '@/actions/remote/thread';
import {RefreshButton} from '@/components/button/refresh_button';
import {FormattedRelativeTime} from '@/components/dates/formatted_relative_time';
import {Header} from '@/components/header/header';
import {RoundedHeaderContext} from '@/components/header/rounded_header_context';
import {Tag} from '@/components/labels/tag';
import {RemoveMarkdown} from '@/components/markdown/remove_markdown';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {EmptyView} from '@/components/states/empty_view';
import {LoadFailed} from '@/components/states/load_failed';
import {LoadingView} from '@/components/states/loading';
import {useOutageWarning} from '@/components/use_outage';
import {VimbraIcon} from '@/components/vimbra_icon';
import {LIST_COLUMN} from '@/constants/view';
import {useObserved, useRecord} from '@/database/hooks';
import type {AiThreadModel} from '@/database/models/ai_thread';
import {useServer, useServerUrl} from '@/database/server_context';
import {navigateBack} from '@/managers/navigation/navigate';
import {refreshControl} from '@/platform/lists';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useFetchOnOpen} from '@/utils/hooks/use_fetch_on_open';

import {fetchChats, observeAIBots, observeAIThreads} from '../chats';
import {startNewChat} from '../new_chat';
import {AgentsIllustration} from './illustrations';

const messages = defineMessages({
  title: {id: 'agents.threads_list.title', defaultMessage: 'Agent chat history'},
  newChat: {id: 'agents.threads_list.new_chat', defaultMessage: 'New chat'},
  unnamed: {id: 'agents.threads_list.default_title', defaultMessage: 'Conversation with Agents'},
  emptyTitle: {id: 'agents.threads_list.empty_title', defaultMessage: 'No conversations yet'},
  emptyText: {
    id: 'agents.threads_list.empty_description',
    defaultMessage: 'Your conversations with agents will appear here. Start a new conversation to get started.',
  },
});

/** The user's earlier conversations with agents. It lies over the chat. */
export function AgentThreadsList() {
  const intl = useIntl();
  const theme = useTheme();
  const {serverUrl, database} = useServer();
  const {left, right, bottom} = useSafeAreaInsets();
  const threads = useObserved(() => observeAIThreads(database), [database]);
  const bots = useObserved(() => observeAIBots(database), [database]);
  const {isLoading, isRefreshing, hasFailed, reload, refresh} = useFetchOnOpen(() => fetchChats(serverUrl));
  const warning = useOutageWarning();

  const openNewChat = () => {
    startNewChat();
    return navigateBack();
  };
  const names = new Map(bots?.map(({dmChannelId, displayName}) => [dmChannelId, displayName]));
  const nothing = hasFailed ? (
    <LoadFailed onRetry={reload} />
  ) : (
    <EmptyView
      drawing={<AgentsIllustration />}
      title={intl.formatMessage(messages.emptyTitle)}
      text={intl.formatMessage(messages.emptyText)}
    />
  );
  return (
    <>
      <Header
        title={intl.formatMessage(messages.title)}
        warning={warning}
        onBackPress={navigateBack}
        rightButtons={[
          {
            iconName: 'plus',
            onPress: openNewChat,
            accessibilityLabel: intl.formatMessage(messages.newChat),
            testID: 'agent_threads_list.new_chat_button',
          },
        ]}
      />
      <View style={{flex: 1, paddingLeft: left, paddingRight: right, backgroundColor: theme.centerChannelBg}}>
        <RoundedHeaderContext />
        <FlatList
          data={threads}
          keyExtractor={({id}) => id}
          renderItem={({item}) => <ThreadItem thread={item} botName={names.get(item.channelId)} />}
          ListHeaderComponent={<RefreshButton onRefresh={refresh} refreshing={isRefreshing} />}
          ListEmptyComponent={!threads || isLoading ? <LoadingView /> : nothing}
          refreshControl={refreshControl({refreshing: isRefreshing, onRefresh: refresh})}
          style={LIST_COLUMN}
          contentContainerStyle={{flexGrow: 1, paddingBottom: bottom}}
          testID='agent_threads_list.flat_list'
        />
      </View>
    </>
  );
}

function ThreadItem({thread, botName}: {thread: AiThreadModel; botName?: string}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const serverUrl = useServerUrl();
  const {id, title, message, updateAt, replyCount} = useRecord(thread);
  const open = () => fetchAndSwitchToThread(serverUrl, id);
  return (
    <TouchFeedback
      type='native'
      underlayColor={changeOpacity(theme.buttonBg, 0.08)}
      onPress={open}
      style={styles.row}
      testID={`agent_thread.${id}`}
    >
      <View style={styles.line}>
        <Text numberOfLines={1} style={styles.title}>
          {title || intl.formatMessage(messages.unnamed)}
        </Text>
        <FormattedRelativeTime value={updateAt} style={styles.small} />
      </View>
      {message !== '' && message !== title && (
        <RemoveMarkdown
          value={message}
          baseStyle={styles.message}
          numberOfLines={2}
          enableCodeSpan
          enableEmoji
          separateHeading
        />
      )}
      <View style={styles.line}>
        <VimbraIcon name='reply-outline' size={14} style={styles.icon} />
        <Text style={styles.small}>
          {intl.formatMessage(
            {
              id: 'agents.threads_list.reply_count',
              defaultMessage: '{count, plural, one {# reply} other {# replies}}',
            },
            {count: replyCount},
          )}
        </Text>
        {botName && <Tag message={botName} size='xs' uppercase />}
      </View>
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {
    gap: 6,
    paddingHorizontal: 20,
    paddingVertical: 12,
    borderBottomWidth: 1,
    borderBottomColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  line: {flexDirection: 'row', alignItems: 'center', gap: 8},
  title: {...typography('Body', 200, 'SemiBold'), flex: 1, color: theme.centerChannelColor},
  message: {...typography('Body', 100), color: dimmedColor(theme)},
  icon: {color: dimmedColor(theme)},
  small: {...typography('Body', 75), color: dimmedColor(theme)},
}));
