import type {ReactNode} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {useChannelTiles} from '@/components/channel_actions/channel_actions';
import {CopyChannelLinkOption} from '@/components/channel_actions/copy_link';
import {MenuRow} from '@/components/menu/menu_row';
import type {IconName} from '@/components/vimbra_icon';
import {General} from '@/constants/general';
import {type ScreenName, Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {observeChannelAutotranslation, observeChannelInfo, observeChannelSettings} from '@/database/queries/channel';
import {observeChannelRights} from '@/database/queries/channel_rights';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observeHasGMasDMFeature} from '@/database/queries/features';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {navigateToChannelInfoScreen} from '@/managers/navigation/navigate';
import {observeCallsConfig} from '@/plugins/calls/state';
import {TactoraRunsOption} from '@/plugins/tactoras/channel';
import {observeIsTactorasEnabled} from '@/plugins/tactoras/home';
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

const DESTINATIONS: Record<Destination, [IconName, ScreenName]> = {
  add_members: ['account-plus-outline', Screens.CHANNEL_ADD_MEMBERS],
  channel_files: ['file-text-outline', Screens.CHANNEL_FILES],
  channel_settings: ['settings-outline', Screens.CHANNEL_SETTINGS],
  members: ['account-multiple-outline', Screens.MANAGE_CHANNEL_MEMBERS],
  notification_preference: ['cellphone', Screens.CHANNEL_NOTIFICATION_PREFERENCES],
  pinned_messages: ['pin-outline', Screens.PINNED_MESSAGES],
};

/** The children come with the rows, or the rows would push them away from under a press. */
export function Options({channel, children}: {channel: ChannelModel; children: ReactNode}) {
  const intl = useIntl();
  const {id: channelId, displayName} = channel;
  const facts = useOptionFacts(channelId);
  const {isDMorGM, canAddMembers, hasLinkRow} = useChannelTiles(channelId);
  if (!facts) {
    return null;
  }
  const {info, mine, account} = facts;
  const isDirect = channel.type === General.DM_CHANNEL;
  const subject = {channelId, displayName};
  const pushLevel = describePushLevel(mine?.push, account.push, isDMorGM && facts.hasGMasDMFeature);
  return (
    <>
      {facts.hasChannelSettingsActions && <LeadsTo to='channel_settings' props={{channelId, subtitle: displayName}} />}
      {!isDirect && facts.isCRTEnabled && <AutoFollowThreads {...subject} notifyProps={mine} />}
      {!isDirect && <IgnoreMentions {...subject} ignoring={isChannelMentionsIgnored(mine, account)} />}
      <LeadsTo to='notification_preference' props={subject} info={intl.formatMessage(pushLevel)} />
      {facts.isAutotranslationEnabled && <MyAutotranslation {...subject} />}
      <LeadsTo to='pinned_messages' props={subject} info={String(info?.pinnedPostCount ?? 0)} />
      <LeadsTo to='channel_files' props={subject} info={String(info?.filesCount ?? 0)} />
      {facts.isTactorasEnabled && !isDMorGM && <TactoraRunsOption channelId={channelId} location='channel_actions' />}
      {!isDirect && <LeadsTo to='members' props={subject} info={String(info?.memberCount ?? 0)} />}
      {canAddMembers && <LeadsTo to='add_members' props={{...subject, inModal: true}} />}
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

function LeadsTo({to, props, info}: {to: Destination; props: object; info?: string}) {
  const [icon, screen] = DESTINATIONS[to];
  return (
    <MenuRow
      icon={icon}
      text={useIntl().formatMessage(labels[to])}
      info={info}
      onPress={() => navigateToChannelInfoScreen(screen, props)}
      testID={`channel_info.options.${to}.option`}
    />
  );
}
