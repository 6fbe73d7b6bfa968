import {PortalHost} from '@gorhom/portal';
import {useEffect, useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';
import {combineLatest, distinctUntilChanged, map} from 'rxjs';

import {removeLastViewedThreadIdAndServer, storeLastViewedThreadIdAndServer} from '@/actions/local/global';
import {markChannelAsRead} from '@/actions/remote/channel_unread';
import {createDirectChannel} from '@/actions/remote/direct_channel';
import {KeyboardAwarePostDraftContainer} from '@/components/composer/keyboard/container';
import {KeyboardStateProvider} from '@/components/composer/keyboard/provider';
import {PostDraft} from '@/components/composer/post_draft';
import {Header} from '@/components/header/header';
import {RoundedHeaderContext} from '@/components/header/rounded_header_context';
import {OtherMentionsBadge} from '@/components/push_badge/other_mentions_badge';
import {ThreadPostList} from '@/components/thread/post_list';
import {useOutageWarning} from '@/components/use_outage';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {AiBotModel} from '@/database/models/ai_bot';
import {observeMyChannel} from '@/database/queries/channel';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {useServer, useServerUrl} from '@/database/server_context';
import {navigateBack, navigateToScreen} from '@/managers/navigation/navigate';
import {afterSheet, bottomSheet} from '@/managers/navigation/sheet';
import {useIsScreenOnTop} from '@/managers/navigation/store';
import {enterThread} from '@/managers/reading';
import {useIsSeen} from '@/managers/security/cover';
import {useIsTablet} from '@/platform/device';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {startDetached} from '@/utils/detached';
import {useFetchOnOpen} from '@/utils/hooks/use_fetch_on_open';
import {isPostPendingOrFailed} from '@/utils/post';

import {AgentRow} from '../agent_row';
import {fetchAIBots, observeAIBots} from '../chats';
import {startNewChat, useChatNumber} from '../new_chat';
import {useChosenAgent} from '../use_chosen_agent';
import {useNewThread} from '../use_new_thread';
import {AboveComposer, ChatIntroduction} from './chat_introduction';

const COMPOSER_ID = 'agent_chat.post_draft';
const SUGGESTIONS_HOST = 'agent_chat_autocomplete';

const messages = defineMessages({
  title: {id: 'agents.chat.title', defaultMessage: 'Agents'},
  select: {id: 'agents.chat.select_agent', defaultMessage: 'Select an agent'},
  history: {id: 'agents.threads_list.title', defaultMessage: 'Agent chat history'},
  noBots: {id: 'agents.chat.no_bots', defaultMessage: 'No agents available.'},
  noBotsLoaded: {
    id: 'agents.chat.error_loading_bots',
    defaultMessage: 'Failed to load agents. Please try again.',
  },
  noChannel: {
    id: 'agents.chat.error_creating_channel',
    defaultMessage: 'Failed to start conversation. Please try again.',
  },
});

/** Where the user talks to one agent, in a new conversation each time. */
export function AgentChat() {
  const intl = useIntl();
  const theme = useTheme();
  const {serverUrl, database} = useServer();
  const {left, right, bottom} = useSafeAreaInsets();
  const bots = useObserved(() => observeAIBots(database), [database]);
  const fetching = useFetchOnOpen(() => fetchAIBots(serverUrl));
  const [bot, chooseBot] = useChosenAgent(bots ?? []);
  const chatNumber = useChatNumber();
  const warning = useOutageWarning();
  const isTablet = useIsTablet();

  const openPicker = () => {
    const choose = (chosen: AiBotModel) =>
      afterSheet(() => {
        chooseBot(chosen);
        startNewChat();
      });
    openBotPicker(bots ?? [], bot?.id, choose);
  };
  const canChoose = (bots?.length ?? 0) > 1;

  return (
    <>
      <Header
        title={intl.formatMessage(messages.title)}
        subtitle={bot?.displayName || bot?.username || intl.formatMessage(messages.select)}
        subtitleCompanion={
          canChoose && (
            <VimbraIcon
              name='chevron-down'
              size={12}
              style={{marginLeft: 4, color: changeOpacity(theme.sidebarHeaderTextColor, 0.72)}}
            />
          )
        }
        warning={warning}
        onTitlePress={canChoose ? openPicker : undefined}
        onBackPress={navigateBack}
        leftComponent={!isTablet && <OtherMentionsBadge channelId={Screens.AGENT_CHAT} />}
        rightButtons={[
          {
            iconName: 'clock-outline',
            onPress: () => navigateToScreen(Screens.AGENT_THREADS_LIST),
            accessibilityLabel: intl.formatMessage(messages.history),
            testID: 'agent_chat.history_button',
          },
        ]}
      />
      <View
        style={{
          flex: 1,
          marginLeft: left,
          marginRight: right,
          paddingBottom: bottom,
          backgroundColor: theme.centerChannelBg,
        }}
        testID='agents_chat.screen'
      >
        <RoundedHeaderContext />
        {bot ? (
          <Conversation key={`${bot.id} ${chatNumber}`} botId={bot.id} />
        ) : (
          <ChatIntroduction
            isLoading={!bots || fetching.isLoading}
            error={intl.formatMessage(fetching.hasFailed ? messages.noBotsLoaded : messages.noBots)}
            onRetry={fetching.reload}
          />
        )}
      </View>
    </>
  );
}

/** One conversation. Each new one mounts this component anew, so that no late answer gets into the next one. */
function Conversation({botId}: {botId: string}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const isOnTop = useIsScreenOnTop(Screens.AGENT_CHAT);
  const [height, setHeight] = useState(0);
  const [channelId, setChannelId] = useState('');
  const opening = useFetchOnOpen(async () => {
    const result = await createDirectChannel(serverUrl, botId);
    if (!('error' in result)) {
      setChannelId(result.data.id);
    }
    return result;
  });

  const [rootPost, newThread] = useNewThread();
  const threadId = rootPost && !isPostPendingOrFailed(rootPost) ? rootPost.id : '';
  useEffect(() => (threadId ? enterThread(threadId) : undefined), [threadId]);
  useOpenAtNextStart(isOnTop ? threadId : '');
  useReadAnswers(channelId, isOnTop && rootPost !== undefined);

  return (
    <View style={{flex: 1}} onLayout={({nativeEvent}) => setHeight(nativeEvent.layout.height)}>
      <KeyboardStateProvider enabled={isOnTop}>
        <KeyboardAwarePostDraftContainer
          textInputNativeID={`${COMPOSER_ID}.post.input`}
          renderList={() =>
            rootPost ? (
              <ThreadPostList rootPost={rootPost} />
            ) : (
              <AboveComposer>
                <ChatIntroduction
                  error={opening.hasFailed ? intl.formatMessage(messages.noChannel) : undefined}
                  onRetry={opening.reload}
                />
              </AboveComposer>
            )
          }
        >
          {channelId !== '' && (
            <PostDraft
              channelId={channelId}
              rootId={threadId}
              containerHeight={height}
              isChannelScreen={false}
              location={Screens.AGENT_CHAT}
              newThread={newThread}
              portalName={SUGGESTIONS_HOST}
              testID={COMPOSER_ID}
            />
          )}
        </KeyboardAwarePostDraftContainer>
        <PortalHost name={SUGGESTIONS_HOST} />
      </KeyboardStateProvider>
    </View>
  );
}

/** Shows the conversation again when the app restarts or the page is reloaded. */
function useOpenAtNextStart(threadId: string) {
  useEffect(() => {
    if (!threadId) {
      return undefined;
    }
    startDetached(storeLastViewedThreadIdAndServer(threadId), 'Noting the open conversation');
    return () => startDetached(removeLastViewedThreadIdAndServer(), 'Noting the closed conversation');
  }, [threadId]);
}

/** Marks the channel as read when an answer shows. Without unread marks for threads, each answer makes it unread. */
function useReadAnswers(channelId: string, isShown: boolean) {
  const {serverUrl, database} = useServer();
  const isSeen = useIsSeen();
  const isUnread = useObserved(
    () =>
      combineLatest([observeIsCRTEnabled(database), observeMyChannel(database, channelId)]).pipe(
        map(([isCRTEnabled, member]) => !isCRTEnabled && Boolean(member?.isUnread)),
        distinctUntilChanged(),
      ),
    [database, channelId],
  );
  useEffect(() => {
    if (isUnread && isShown && isSeen) {
      startDetached(markChannelAsRead(serverUrl, channelId, {updateLocal: true}), 'Marking an agent channel read');
    }
  }, [serverUrl, channelId, isUnread, isShown, isSeen]);
}

function openBotPicker(bots: AiBotModel[], selectedId: string | undefined, choose: (bot: AiBotModel) => unknown) {
  bottomSheet(() =>
    bots.map((bot) => (
      <AgentRow
        key={bot.id}
        agent={bot}
        isSelected={bot.id === selectedId}
        onPress={() => choose(bot)}
        testID={`agent_chat.bot_selector.bot_item.${bot.id}`}
      />
    )),
  );
}
