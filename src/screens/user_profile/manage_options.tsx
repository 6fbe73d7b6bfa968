import {defineMessages, useIntl} from 'react-intl';

import {fetchChannelStats} from '@/actions/remote/channel';
import {removeMemberFromChannel, updateChannelMemberSchemeRoles} from '@/actions/remote/channel_member';
import {BaseOption} from '@/components/menu/base_option';
import {MenuDivider} from '@/components/menu/menu_divider';
import {Events} from '@/constants/events';
import {useServerUrl} from '@/database/server_context';
import {alertErrorWithFallback, askYesOrNo} from '@/managers/alerts';
import {afterSheet} from '@/managers/navigation/sheet';
import {events} from '@/platform/events';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

const messages = defineMessages({
  makeAdmin: {id: 'mobile.manage_members.make_channel_admin', defaultMessage: 'Make Channel Admin'},
  makeMember: {id: 'mobile.manage_members.make_channel_member', defaultMessage: 'Make Channel Member'},
  roleFailed: {
    id: 'mobile.manage_members.change_role.error',
    defaultMessage: 'An error occurred while trying to update the role. Please check your connection and try again.',
  },
  removeMember: {id: 'mobile.manage_members.remove_member', defaultMessage: 'Remove from Channel'},
  question: {
    id: 'mobile.manage_members.message',
    defaultMessage: 'Are you sure you want to remove the selected member from the channel?',
  },
  cancel: {id: 'mobile.manage_members.cancel', defaultMessage: 'Cancel'},
  remove: {id: 'mobile.manage_members.remove', defaultMessage: 'Remove'},
  removalFailed: {
    id: 'mobile.manage_members.remove_member.error',
    defaultMessage: 'An error occurred while trying to remove the member. Please check your connection and try again.',
  },
});

type Member = {channelId: string; userId: string};
type Props = Member & {isChannelAdmin: boolean; canChangeMemberRoles: boolean; canRemoveUser: boolean};

/** These options tell the list of members about a change only after the server has accepted it. */
export function ManageUserOptions({isChannelAdmin, canChangeMemberRoles, canRemoveUser, ...member}: Props) {
  return (
    <>
      <MenuDivider />
      {canChangeMemberRoles && <RoleOption {...member} schemeAdmin={!isChannelAdmin} />}
      {canRemoveUser && <RemoveOption {...member} />}
    </>
  );
}

function RoleOption({channelId, userId, schemeAdmin}: Member & {schemeAdmin: boolean}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();

  async function changeRole() {
    const result = await updateChannelMemberSchemeRoles(serverUrl, channelId, userId, {
      isSchemeUser: true,
      isSchemeAdmin: schemeAdmin,
    });
    if ('error' in result) {
      alertErrorWithFallback(intl, result.error, messages.roleFailed);
      return;
    }
    events.emit(Events.MANAGE_USER_CHANGE_ROLE, {userId, schemeAdmin});
  }

  return (
    <BaseOption
      message={schemeAdmin ? messages.makeAdmin : messages.makeMember}
      iconName='account-outline'
      onPress={changeRole}
      testID='channel.make_channel_admin'
    />
  );
}

function RemoveOption({channelId, userId}: Member) {
  const intl = useIntl();
  const serverUrl = useServerUrl();

  const [remove] = useOneAtATime(async () => {
    const removal = removeMemberFromChannel(serverUrl, channelId, userId);
    const result = await afterSheet(() => removal);
    if ('error' in result) {
      alertErrorWithFallback(intl, result.error, messages.removalFailed);
      return;
    }
    events.emit(Events.REMOVE_USER_FROM_CHANNEL, userId);
    await fetchChannelStats(serverUrl, channelId);
  });

  async function confirm() {
    if (
      await askYesOrNo(intl, {
        title: messages.removeMember,
        question: messages.question,
        no: messages.cancel,
        yes: messages.remove,
        isDestructive: true,
      })
    ) {
      remove();
    }
  }

  return (
    <BaseOption
      message={messages.removeMember}
      iconName='trash-can-outline'
      isDestructive
      keepsSheet
      onPress={confirm}
      testID='channel.remove_member'
    />
  );
}
