import {StyleSheet, View} from 'react-native';

import {ownPresence} from '@/actions/remote/status';
import {ProfilePicture} from '@/components/user/profile_picture';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {BOTTOM_TAB_ICON_SIZE, BOTTOM_TAB_PROFILE_PHOTO_SIZE, BOTTOM_TAB_STATUS_SIZE} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

export type TabIconProps = {isFocused: boolean};

export function TabGlyph({name, isFocused}: TabIconProps & {name: IconName}) {
  return <VimbraIcon name={name} size={BOTTOM_TAB_ICON_SIZE} color={useTabColor(isFocused)} />;
}

export function Account({isFocused}: TabIconProps) {
  const {serverUrl, database} = useServer();
  const user = useObserved(() => observeCurrentUser(database), [database]);
  return (
    <View style={[styles.frame, {borderColor: useTabColor(isFocused)}]}>
      <ProfilePicture
        author={user}
        presence={ownPresence.useLatest(serverUrl, '', user?.status ?? '')}
        size={BOTTOM_TAB_PROFILE_PHOTO_SIZE}
        statusSize={BOTTOM_TAB_STATUS_SIZE}
        statusStyle={styles.status}
      />
    </View>
  );
}

function useTabColor(isFocused: boolean) {
  const theme = useTheme();
  return isFocused ? theme.buttonBg : dimmedColor(theme);
}

const styles = StyleSheet.create({
  frame: {padding: 1, borderWidth: 2, borderRadius: 20},
  status: {right: -6, bottom: -6},
});
