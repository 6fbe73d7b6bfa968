import {defineMessages, type IntlShape, useIntl} from 'react-intl';

import {fetchTeamAndChannelMembership, fetchUsersByIds} from '@/actions/remote/user';
import {FittedSheet} from '@/components/bottom_sheet/fitted_sheet';
import {getFormattedTime} from '@/components/dates/formatted_time';
import {useNow} from '@/components/dates/use_now';
import {OnServer} from '@/components/providers/on_server';
import {Loading} from '@/components/states/loading';
import {UserProfileTitle} from '@/components/user/profile_title';
import {useActiveCustomStatus} from '@/components/user/use_active_custom_status';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {useServer, useServerUrl} from '@/database/server_context';
import {useClose} from '@/managers/navigation/back';
import type {PropsOf} from '@/managers/navigation/screen_props';
import type {CustomAttribute} from '@/utils/custom_profile';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {getUserTimezone} from '@/utils/timezone';
import {isSystemAdmin} from '@/utils/user';

import {UserInfo} from './details';
import {ManageUserOptions} from './manage_options';
import {observeProfile, type Profile} from './observe';
import {type OptionsType, UserProfileOptions} from './options';

const messages = defineMessages({
  manage: {id: 'mobile.manage_members.manage_member', defaultMessage: 'Manage member'},
  nickname: {id: 'channel_info.nickname', defaultMessage: 'Nickname'},
  position: {id: 'channel_info.position', defaultMessage: 'Position'},
  localTime: {id: 'channel_info.local_time', defaultMessage: 'Local Time'},
});

type Props = Omit<PropsOf<typeof Screens.USER_PROFILE>, 'serverUrl'> & Profile & {user: UserModel};

export function UserProfile({serverUrl, ...props}: PropsOf<typeof Screens.USER_PROFILE>) {
  const shownServerUrl = useServerUrl();
  return (
    <OnServer serverUrl={serverUrl ?? shownServerUrl}>
      <UserOfServer {...props} />
    </OnServer>
  );
}

function UserOfServer(props: Omit<PropsOf<typeof Screens.USER_PROFILE>, 'serverUrl'>) {
  const {userId, channelId} = props;
  const {database} = useServer();
  const profile = useObserved(() => observeProfile(database, userId, channelId), [database, userId, channelId]);
  if (!profile) {
    return null;
  }
  return profile.user ? <ProfileSheet {...props} {...profile} user={profile.user} /> : <UnknownUser userId={userId} />;
}

function UnknownUser({userId}: {userId: string}) {
  const serverUrl = useServerUrl();
  const close = useClose();

  async function fetchOrLeave() {
    const result = await fetchUsersByIds(serverUrl, [userId]);
    if ('error' in result || result.users.length + result.existingUsers.length === 0) {
      await close();
    }
  }

  useDidMount(() => startDetached(fetchOrLeave(), 'Fetching a profile'));
  return (
    <FittedSheet screen={Screens.USER_PROFILE}>
      <Loading size='large' />
    </FittedSheet>
  );
}

function ProfileSheet(props: Props) {
  const {user, userId, channelId, manageMode, canChangeMemberRoles, canManageAndRemoveMembers} = props;
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const options = optionsOf(props);
  const zone = getUserTimezone(user);
  const localTime = useNow((now) => (zone ? getFormattedTime(props.isMilitaryTime, zone, now, intl.locale) : ''));
  const details = detailsOf(intl, props, localTime);
  const customStatus = useActiveCustomStatus(props.isCustomStatusEnabled && !user.isBot ? user : undefined);

  useDidMount(() => {
    if (userId !== props.currentUserId) {
      startDetached(fetchTeamAndChannelMembership(serverUrl, userId, props.teamId, channelId), 'Fetching memberships');
    }
  });

  return (
    <FittedSheet screen={Screens.USER_PROFILE} testID='user_profile'>
      <UserProfileTitle
        {...props}
        isSystemAdmin={isSystemAdmin(user.roles)}
        {...(manageMode && {headerText: intl.formatMessage(messages.manage), imageSize: 72})}
      />
      {options && <UserProfileOptions type={options} user={user} location={props.location} />}
      {!manageMode && <UserInfo {...props} customStatus={customStatus} details={details} />}
      {manageMode && channelId && (canChangeMemberRoles || canManageAndRemoveMembers) ? (
        <ManageUserOptions
          channelId={channelId}
          userId={userId}
          isChannelAdmin={props.isChannelAdmin}
          canChangeMemberRoles={canChangeMemberRoles}
          canRemoveUser={!props.isDefaultChannel || user.isGuest}
        />
      ) : null}
    </FittedSheet>
  );
}

function optionsOf(props: Props): OptionsType | undefined {
  const isOverComposer = props.location === Screens.CHANNEL || props.location === Screens.THREAD;
  if (props.manageMode || isOverridden(props) || (isOverComposer && props.isDirectMessageWithUser)) {
    return undefined;
  }
  return isOverComposer && !props.user.isBot ? 'all' : 'message';
}

function detailsOf(intl: IntlShape, props: Props, localTime: string): CustomAttribute[] {
  const {user} = props;
  if (user.isBot || isOverridden(props)) {
    return [];
  }
  return [
    {id: 'nickname', type: 'text', name: intl.formatMessage(messages.nickname), value: user.nickname},
    {id: 'position', type: 'text', name: intl.formatMessage(messages.position), value: user.position},
    {id: 'local_time', type: 'text', name: intl.formatMessage(messages.localTime), value: localTime},
  ].filter(({value}) => value);
}

function isOverridden({userIconOverride, usernameOverride}: Props) {
  return Boolean(userIconOverride || usernameOverride);
}
