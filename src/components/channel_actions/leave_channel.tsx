import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';
import {combineLatest, map} from 'rxjs';

import {leaveChannel} from '@/actions/remote/channel_join';
import {setDirectChannelVisible} from '@/actions/remote/preference';
import {MenuRow} from '@/components/menu/menu_row';
import {useObserved} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {observeChannel} from '@/database/queries/channel';
import {canLeaveChannel} from '@/database/queries/channel_rights';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {askYesOrNo, offeringRetry} from '@/managers/alerts';
import {navigateBack, navigateToRoot} from '@/managers/navigation/navigate';
import {useIsTablet} from '@/platform/device';
import {isDMorGM} from '@/utils/channel';
import {startDetached} from '@/utils/detached';

type Props = {channel: ChannelModel; inSheet?: boolean; testID: string};

const labels = defineMessages({
  D: {id: 'channel_info.close_dm', defaultMessage: 'Close direct message'},
  G: {id: 'channel_info.close_gm', defaultMessage: 'Close group message'},
  O: {id: 'channel_info.leave_channel', defaultMessage: 'Leave channel'},
  P: {id: 'channel_info.leave_channel', defaultMessage: 'Leave channel'},
});

const questions: Record<ChannelModel['type'], MessageDescriptor> = defineMessages({
  D: {
    id: 'channel_info.close_dm_channel',
    defaultMessage:
      'Are you sure you want to close this direct message? This will remove it from your home screen, but you can always open it again.',
  },
  G: {
    id: 'channel_info.close_gm_channel',
    defaultMessage:
      'Are you sure you want to close this group message? This will remove it from your home screen, but you can always open it again.',
  },
  O: {
    id: 'channel_info.leave_public_channel',
    defaultMessage: 'Are you sure you want to leave the public channel {displayName}? You can always rejoin.',
  },
  P: {
    id: 'channel_info.leave_private_channel',
    defaultMessage:
      "Are you sure you want to leave the private channel {displayName}? You cannot rejoin the channel unless you're invited again.",
  },
});

const answers = defineMessages({
  close: {id: 'channel_info.close', defaultMessage: 'Close'},
  leave: {id: 'channel_info.leave', defaultMessage: 'Leave'},
});

/** The channel, if the current user may leave or close it. */
export function useLeavableChannel(channelId: string): ChannelModel | undefined {
  const {database} = useServer();
  return useObserved(
    () =>
      combineLatest([observeChannel(database, channelId), observeCurrentUser(database)]).pipe(
        map(([channel, user]) => (channel && canLeaveChannel(channel, user) ? channel : undefined)),
      ),
    [database, channelId],
  );
}

/** Leaves a channel. A direct or group message is only removed from the home screen. */
export function LeaveChannelLabel({channel, ...row}: Props) {
  const intl = useIntl();
  const {serverUrl} = useServer();
  const isTablet = useIsTablet();
  const closes = isDMorGM(channel);
  const label = intl.formatMessage(labels[channel.type]);

  async function askAndLeave() {
    const question = intl.formatMessage(questions[channel.type], {displayName: channel.displayName});
    const isConfirmed = await askYesOrNo(intl, {
      title: label,
      question,
      yes: closes ? answers.close : answers.leave,
      isDestructive: true,
    });
    if (!isConfirmed) {
      return;
    }
    const leave = () =>
      closes ? setDirectChannelVisible(serverUrl, channel.id, false) : leaveChannel(serverUrl, channel.id);
    startDetached(offeringRetry(intl, label, leave), 'Leaving a channel');
    await (isTablet ? navigateBack() : navigateToRoot());
  }

  return (
    <MenuRow {...row} destructive leftIcon={closes ? 'close' : 'exit-to-app'} text={label} onPress={askAndLeave} />
  );
}
