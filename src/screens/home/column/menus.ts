import {defineMessages, type IntlShape, type MessageDescriptor} from 'react-intl';

import {type MenuSheetRow, openMenuSheet} from '@/components/bottom_sheet/menu_sheet';
import type {IconName} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {PlainScreen} from '@/managers/navigation/screen_props';
import {afterSheet} from '@/managers/navigation/sheet';

import {confirmLeaveTeam, openJoinTeamModal} from '../team_sidebar/membership';

const messages = defineMessages({
  browseChannels: {id: 'plus_menu.browse_channels.title', defaultMessage: 'Browse Channels'},
  createNewChannel: {id: 'plus_menu.create_new_channel.title', defaultMessage: 'Create New Channel'},
  openDirectMessage: {id: 'plus_menu.open_direct_message.title', defaultMessage: 'Open a Direct Message'},
  invitePeopleToTeam: {id: 'plus_menu.invite_people_to_team.title', defaultMessage: 'Invite people to the team'},
  joinTeam: {id: 'mobile.add_team.join_team', defaultMessage: 'Join Another Team'},
  leaveTeam: {id: 'mobile.team_menu.leave_team', defaultMessage: 'Leave team'},
});

type Rights = {canCreateChannels: boolean; canInvitePeople: boolean; canJoinChannels: boolean};

export function openPlusMenu(intl: IntlShape, {canCreateChannels, canInvitePeople, canJoinChannels}: Rights): void {
  const leadingTo = (screen: PlainScreen, icon: IconName, text: MessageDescriptor) =>
    row(icon, intl.formatMessage(text), () => navigateToScreen(screen));
  openMenu('plus_menu', [
    canJoinChannels && leadingTo(Screens.BROWSE_CHANNELS, 'globe', messages.browseChannels),
    canCreateChannels && leadingTo(Screens.CREATE_OR_EDIT_CHANNEL, 'plus', messages.createNewChannel),
    leadingTo(Screens.CREATE_DIRECT_MESSAGE, 'account-outline', messages.openDirectMessage),
    canInvitePeople && {
      ...leadingTo(Screens.INVITE, 'account-plus-outline', messages.invitePeopleToTeam),
      startsGroup: true,
    },
  ]);
}

export function openTeamMenu(
  intl: IntlShape,
  serverUrl: string,
  {id, displayName}: {id: string; displayName: string},
  {canJoinOtherTeams, hasMoreThanOneTeam}: {canJoinOtherTeams: boolean; hasMoreThanOneTeam: boolean},
): void {
  const leave = () => confirmLeaveTeam(intl, serverUrl, id, displayName);
  openMenu('team_menu', [
    canJoinOtherTeams && row('account-multiple-plus-outline', intl.formatMessage(messages.joinTeam), openJoinTeamModal),
    hasMoreThanOneTeam && {...row('exit-to-app', intl.formatMessage(messages.leaveTeam), leave), destructive: true},
  ]);
}

function openMenu(testID: string, rows: Array<MenuSheetRow | false>) {
  openMenuSheet({testID, rows: rows.filter((offered) => offered !== false)});
}

function row(leftIcon: IconName, text: string, action: () => void): MenuSheetRow {
  return {leftIcon, text, onPress: () => afterSheet(action)};
}
