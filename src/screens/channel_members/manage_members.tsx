import {useState} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {storeProfile} from '@/actions/local/user';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {SearchBar} from '@/components/search/search_bar';
import {LoadFailed} from '@/components/states/load_failed';
import {UserList} from '@/components/user/user_list';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {LIST_COLUMN} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observeChannel} from '@/database/queries/channel';
import {observeCanAddMembers} from '@/database/queries/channel_rights';
import {useServer} from '@/database/server_context';
import {openUserProfile} from '@/managers/navigation/openers';
import {showRemoveChannelUserSnackbar} from '@/managers/snack_bar';
import {dropSecondPress} from '@/platform/focus';
import {keyboard} from '@/platform/keyboard';
import type {RawUser} from '@/types/user';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useDidUpdate} from '@/utils/hooks/use_did_update';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {AccessNotice} from './access_notice';
import {useMembers} from './use_members';

const NOBODY: ReadonlySet<string> = new Set();

export function ManageChannelMembers({channelId}: {channelId: string}) {
  const {serverUrl, database} = useServer();
  const channel = useObserved(() => observeChannel(database, channelId), [database, channelId]);
  const canManage = useObserved(() => observeCanAddMembers(database, channelId), [database, channelId]) ?? false;
  const manageMode = useManageMode(canManage);
  const [term, setTerm] = useState('');
  const {hasFailed, retry, ...members} = useMembers(channelId, term);
  useAppEvent(Events.REMOVE_USER_FROM_CHANNEL, showRemoveChannelUserSnackbar);

  const openProfile = usePreventDoubleTap(async (user: RawUser) => {
    await Promise.all([storeProfile(serverUrl, user), keyboard.dismiss()]);
    openUserProfile({
      userId: user.id,
      channelId,
      manageMode,
      canManageAndRemoveMembers: canManage,
      location: Screens.USER_PROFILE,
    });
  });

  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID='manage_members.screen'>
      {channel?.abacPolicyEnforced && (
        <AccessNotice channelId={channelId} location={Screens.MANAGE_CHANNEL_MEMBERS} testID='manage_members.notice' />
      )}
      <SearchBar
        value={term}
        onChangeText={setTerm}
        onCancel={() => setTerm('')}
        containerStyle={styles.field}
        testID='manage_members.search_bar'
      />
      {hasFailed && !members.loading && members.profiles.length === 0 ? (
        <LoadFailed onRetry={retry} />
      ) : (
        <UserList
          {...members}
          term={term}
          selectedIds={NOBODY}
          handleSelectProfile={openProfile}
          manageMode
          showManageMode={manageMode && canManage}
          location={Screens.MANAGE_CHANNEL_MEMBERS}
          testID='manage_members.user_list'
        />
      )}
    </SafeAreaView>
  );
}

/** Whether members are being managed. A button in the header switches that, and a change of the right ends it. */
function useManageMode(canManage: boolean) {
  const intl = useIntl();
  const [isOn, setIsOn] = useState(false);
  useDidUpdate(() => setIsOn(false), [canManage]);
  useHeaderButton({
    text: isOn
      ? intl.formatMessage({id: 'mobile.manage_members.done', defaultMessage: 'Done'})
      : intl.formatMessage({id: 'mobile.manage_members.manage', defaultMessage: 'Manage'}),
    onPress: () => {
      // The second half of a double press would switch back.
      dropSecondPress();
      setIsOn(!isOn);
    },
    testID: 'manage_members.button',
  });
  return isOn;
}

const styles = StyleSheet.create({screen: LIST_COLUMN, field: {margin: 12}});
