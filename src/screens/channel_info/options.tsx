import type {ReactNode} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {channelNotifyProps} from '@/actions/remote/my_channel_settings';
import {useChannelTiles} from '@/components/channel_actions/channel_actions';
import {CopyChannelLinkOption} from '@/components/channel_actions/copy_link';
import {MenuRow} from '@/components/menu/menu_row';
import type {IconName} from '@/components/vimbra_icon';
import {General} from '@/constants/general';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {observeChannelAutotranslation, observeChannelInfo, observeChannelSettings} from '@/database/queries/channel';
import {observeChannelRights} from '@/database/queries/channel_rights';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observeHasGMasDMFeature} from '@/database/queries/features';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer, useServerUrl} from '@/database/server_context';
import {navigateToChannelInfoScreen} from '@/managers/navigation/navigate';
import {observeCallsConfig} from '@/plugins/calls/state';
import {TactoraRunsOption} from '@/plugins/tactoras/channel';
import {observeIsTactorasEnabled} from '@/plugins/tactoras/queries';
import {getNotificationProps} from '@/utils/notify_props';
import {select} from '@/utils/select';

import {MyAutotranslation} from './autotranslation';
import {describePushLevel, isChannelMentionsIgnored} from './notification_rules';
import {AutoFollowThreads, IgnoreMentions} from './notification_switches';
import {ResetChannelPosts} from './reset_posts';

const labels = defineMessages({
  add_members: {id: 'channel_info.add_members', defaultMessage: 'Add members'},
  channel_files: {id: 'channel_info.channel_files', defaultMessage: 'Files'},
  channel_settings: {id: 'channel_info.channel_settings', defaultMessage: 'Channel Settings'},
  members: {id: 'channel_info.members', defaultMessage: 'Members'},
  notification_preference: {id: 'channel_info.mobile_notifications', defaultMessage: 'Mobile Notifications'},
  pinned_messages: {id: 'channel_info.pinned_messages', defaultMessage: 'Pinned Messages'},
});

type Destination = keyof typeof labels;

const ICONS: Record<Destination, IconName> = {
  add_members: 'account-plus-outline',
  channel_files: 'file-text-outline',
  channel_settings: 'settings-outline',
  members: 'account-multiple-outline',
  notification_preference: 'cellphone',
  pinned_messages: 'pin-outline',
};

/** Draws `children` only together with the rows. Rows that come later would push them away from under a press. */
export function Options({channel, children}: {channel: ChannelModel; children: ReactNode}) {
  const intl = useIntl();
  const {id: channelId, displayName} = channel;
  const facts = useOptionFacts(channelId);
  const underWay = channelNotifyProps.useLatest(useServerUrl(), channelId, {});
  const {isDMorGM, canAddMembers, hasLinkRow} = useChannelTiles(channelId);
  if (!facts) {
    return null;
  }
  const {info, account} = facts;
  const mine = {...facts.mine, ...underWay};
  const isDirect = channel.type === General.DM_CHANNEL;
  const subject = {channelId, displayName};
  const pushLevel = describePushLevel(mine.push, account.push, isDMorGM && facts.hasGMasDMFeature);
  return (
    <>
      {facts.hasChannelSettingsActions && (
        <LeadsTo
          to='channel_settings'
          open={() => navigateToChannelInfoScreen(Screens.CHANNEL_SETTINGS, {channelId, subtitle: displayName})}
        />
      )}
      {!isDirect && facts.isCRTEnabled && <AutoFollowThreads {...subject} notifyProps={mine} />}
      {!isDirect && <IgnoreMentions {...subject} ignoring={isChannelMentionsIgnored(mine, account)} />}
      <LeadsTo
        to='notification_preference'
        open={() => navigateToChannelInfoScreen(Screens.CHANNEL_NOTIFICATION_PREFERENCES, subject)}
        info={intl.formatMessage(pushLevel)}
      />
      {facts.isAutotranslationEnabled && <MyAutotranslation {...subject} />}
      <LeadsTo
        to='pinned_messages'
        open={() => navigateToChannelInfoScreen(Screens.PINNED_MESSAGES, subject)}
        info={String(info?.pinnedPostCount ?? 0)}
      />
      <LeadsTo
        to='channel_files'
        open={() => navigateToChannelInfoScreen(Screens.CHANNEL_FILES, subject)}
        info={String(info?.filesCount ?? 0)}
      />
      {facts.isTactorasEnabled && !isDMorGM && <TactoraRunsOption channelId={channelId} location='channel_actions' />}
      {!isDirect && (
        <LeadsTo
          to='members'
          open={() => navigateToChannelInfoScreen(Screens.MANAGE_CHANNEL_MEMBERS, subject)}
          info={String(info?.memberCount ?? 0)}
        />
      )}
      {canAddMembers && (
        <LeadsTo
          to='add_members'
          open={() => navigateToChannelInfoScreen(Screens.CHANNEL_ADD_MEMBERS, {...subject, inModal: true})}
        />
      )}
      {hasLinkRow && (
        <CopyChannelLinkOption channelId={channelId} testID='channel_info.options.copy_channel_link.option' />
      )}
      <ResetChannelPosts channelId={channelId} />
      {children}
    </>
  );
}

function useOptionFacts(channelId: string) {
  const {serverUrl, database} = useServer();
  return useObservedAll(
    () => ({
      info: observeChannelInfo(database, channelId),
      mine: select(observeChannelSettings(database, channelId), (settings) => settings?.notifyProps),
      account: select(observeCurrentUser(database), getNotificationProps),
      hasChannelSettingsActions: select(
        observeChannelRights(database, channelId, observeCallsConfig(serverUrl)),
        (rights) => Object.values(rights ?? {}).includes(true),
      ),
      hasGMasDMFeature: observeHasGMasDMFeature(database),
      isAutotranslationEnabled: observeChannelAutotranslation(database, channelId),
      isCRTEnabled: observeIsCRTEnabled(database),
      isTactorasEnabled: observeIsTactorasEnabled(database),
    }),
    [serverUrl, database, channelId],
  );
}

function LeadsTo({to, open, info}: {to: Destination; open: () => void; info?: string}) {
  return (
    <MenuRow
      leftIcon={ICONS[to]}
      text={useIntl().formatMessage(labels[to])}
      info={info}
      onPress={open}
      testID={`channel_info.options.${to}.option`}
    />
  );
}
