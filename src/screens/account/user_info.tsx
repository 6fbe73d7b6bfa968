import {Text, View} from 'react-native';

import {ownPresence} from '@/actions/remote/status';
import {ProfilePicture} from '@/components/user/profile_picture';
import type {UserModel} from '@/database/models/user';
import {useServerUrl} from '@/database/server_context';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {getFullName} from '@/utils/user';

export function AccountUserInfo({user, showFullName}: {user: UserModel; showFullName: boolean}) {
  const styles = getStyles(useTheme());
  const testID = `account.user_info.${user.id}`;
  const name = showFullName && [getFullName(user), user.nickname && `(${user.nickname})`].filter(Boolean).join(' ');
  return (
    <View style={styles.block} testID={testID}>
      <ProfilePicture
        author={user}
        presence={ownPresence.useLatest(useServerUrl(), '', user.status)}
        size={120}
        iconSize={28}
        statusSize={24}
        statusStyle={styles.presence}
        testID={`${testID}.profile_picture`}
      />
      {name ? (
        <Text role='heading' style={styles.name} testID={`${testID}.display_name`}>
          {name}
        </Text>
      ) : null}
      <Text style={name ? styles.username : styles.name} testID={`${testID}.username`}>{`@${user.username}`}</Text>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  block: {padding: 20, paddingTop: 22},
  presence: {right: 10, bottom: 10, borderColor: theme.sidebarBg, backgroundColor: theme.sidebarBg},
  name: {...typography('Heading', 700), marginTop: 16, color: theme.sidebarText},
  username: {...typography('Body', 200), marginTop: 4, color: theme.sidebarText},
}));
