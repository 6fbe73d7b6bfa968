import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {updateTeamThreadsAsRead} from '@/actions/remote/thread';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {type TabEntry, Tabs} from '@/components/tabs';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useObserved} from '@/database/hooks';
import {useServer, useServerUrl} from '@/database/server_context';
import {askYesOrNo} from '@/managers/alerts';
import {tellingFailure} from '@/managers/snack_bar';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {observeHasUnreads, type ThreadsTab} from './queries';

const messages = defineMessages({
  all: {id: 'global_threads.allThreads', defaultMessage: 'All Your Threads'},
  unreads: {id: 'global_threads.unreads', defaultMessage: 'Unreads'},
  markAll: {id: 'global_threads.markAllRead.label', defaultMessage: 'Mark all threads as read'},
  question: {
    id: 'global_threads.markAllRead.title',
    defaultMessage: 'Are you sure you want to mark all threads as read?',
  },
  effect: {
    id: 'global_threads.markAllRead.message',
    defaultMessage: 'This will clear any unread status for all of your threads shown here',
  },
  cancel: {id: 'global_threads.markAllRead.cancel', defaultMessage: 'Cancel'},
  confirm: {id: 'global_threads.markAllRead.markRead', defaultMessage: 'Mark read'},
});

type Props = {teamId: string; tab: ThreadsTab; onTabChange: (tab: ThreadsTab) => void};

export function ListHeader({teamId, tab, onTabChange}: Props) {
  const {database} = useServer();
  const styles = getStyles(useTheme());
  const hasUnreads = useObserved(() => observeHasUnreads(database, teamId), [database, teamId]);
  const tabs: TabEntry<ThreadsTab>[] = [
    {id: 'all', name: messages.all},
    {id: 'unreads', name: messages.unreads, requiresUserAttention: hasUnreads},
  ];
  return (
    <View style={styles.row}>
      <Tabs tabs={tabs} selectedTab={tab} onTabChange={onTabChange} testID='global_threads.tabs' />
      <MarkAllRead teamId={teamId} disabled={!hasUnreads} />
    </View>
  );
}

function MarkAllRead({teamId, disabled}: {teamId: string; disabled: boolean}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const styles = getStyles(useTheme());
  const ask = usePreventDoubleTap(async () => {
    if (
      await askYesOrNo(intl, {
        title: messages.question,
        question: messages.effect,
        no: messages.cancel,
        yes: messages.confirm,
      })
    ) {
      await tellingFailure(updateTeamThreadsAsRead(serverUrl, teamId));
    }
  });
  return (
    <TouchFeedback
      litOnHover
      onPress={ask}
      disabled={disabled}
      style={[styles.button, disabled && styles.disabled]}
      accessibilityLabel={intl.formatMessage(messages.markAll)}
      testID='global_threads.mark_all_as_read.button'
    >
      <VimbraIcon name='playlist-check' size={28} style={styles.icon} />
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  button: {marginRight: 8, padding: 8, borderRadius: 4},
  disabled: {opacity: 0.5},
  icon: {color: dimmedColor(theme)},
}));
