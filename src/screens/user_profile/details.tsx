import {useEffect} from 'react';
import {Text, View} from 'react-native';

import {fetchCustomProfileAttributes} from '@/actions/remote/custom_profile';
import {CustomStatusExpiry} from '@/components/dates/custom_status_expiry';
import {CustomStatusEmoji} from '@/components/emoji/custom_status_emoji';
import {FormattedText} from '@/components/formatted_text';
import {LINK_PROPS} from '@/components/press/pressable_text';
import {aroundText} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {useServer} from '@/database/server_context';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {UserCustomStatus} from '@/types/user';
import type {CustomAttribute} from '@/utils/custom_profile';
import {startDetached} from '@/utils/detached';
import {tryOpenURL} from '@/utils/url/open';
import {getScheme} from '@/utils/url/parse';

import {observeShownAttributes} from './observe';

type Props = {
  userId: string;
  customStatus?: UserCustomStatus;
  details: CustomAttribute[];
  enableCustomAttributes: boolean;
};

const LINK_PREFIXES = new Map([
  ['url', 'https://'],
  ['phone', 'tel:'],
]);

/** The lower part of a profile: the custom status, the given details, then the server's own attributes. */
export function UserInfo({userId, customStatus, details, enableCustomAttributes}: Props) {
  const styles = getStyles(useTheme());
  const {serverUrl, database} = useServer();
  const attributes = useObserved(() => observeShownAttributes(database, userId), [database, userId]) ?? [];

  useEffect(() => {
    if (enableCustomAttributes) {
      startDetached(
        fetchCustomProfileAttributes(serverUrl, userId, {filterEmpty: true}),
        'Fetching the attributes of a profile',
      );
    }
  }, [serverUrl, userId, enableCustomAttributes]);

  return (
    <>
      {customStatus && <UserProfileCustomStatus customStatus={customStatus} />}
      <View style={styles.list}>
        {[...details, ...(enableCustomAttributes ? attributes : [])].map((row) => (
          <UserProfileLabel key={row.id} {...row} />
        ))}
      </View>
    </>
  );
}

function UserProfileCustomStatus({customStatus}: {customStatus: UserCustomStatus}) {
  const styles = getStyles(useTheme());
  const {text, duration, expires_at: expiresAt} = customStatus;
  return (
    <View style={styles.status} testID='user_profile.custom_status'>
      <View style={styles.statusHeading}>
        <FormattedText id='user_profile.custom_status' defaultMessage='Custom Status' style={styles.caption} />
        {duration && expiresAt ? (
          <CustomStatusExpiry time={expiresAt} withinBrackets showPrefix style={[styles.caption, styles.expiry]} />
        ) : null}
      </View>
      <View style={styles.statusLine}>
        <CustomStatusEmoji customStatus={customStatus} emojiSize={24} />
        <Text style={styles.value}>{text}</Text>
      </View>
    </View>
  );
}

function UserProfileLabel({id, name, type, value}: CustomAttribute) {
  const styles = getStyles(useTheme());
  const prefix = LINK_PREFIXES.get(type);
  return (
    <View style={styles.row} testID={`user_profile.${id}`}>
      <Text numberOfLines={2} style={styles.label}>
        {name}
      </Text>
      {prefix ? (
        <Text
          {...LINK_PROPS}
          numberOfLines={1}
          style={[styles.value, styles.link]}
          onPress={() => tryOpenURL(getScheme(value) ? value : prefix + value)}
        >
          {value}
        </Text>
      ) : (
        <Text style={styles.value}>{value}</Text>
      )}
    </View>
  );
}

const share = (parts: number) => ({flexGrow: parts, flexShrink: 1, flexBasis: aroundText(55 * parts), minWidth: 0});

const getStyles = makeStyleSheetFromTheme((theme) => ({
  status: {gap: 4},
  statusHeading: {flexDirection: 'row', gap: 3},
  statusLine: {flexDirection: 'row', alignItems: 'center', gap: 8},
  caption: {...typography('Body', 75, 'SemiBold'), color: dimmedColor(theme)},
  expiry: {textTransform: 'lowercase'},
  list: {paddingVertical: 12},
  // In large letters, the value stands below its label.
  row: {flexDirection: 'row', flexWrap: 'wrap', columnGap: 20, paddingVertical: 8},
  label: {...typography('Body', 200, 'SemiBold'), ...share(2), color: theme.centerChannelColor},
  value: {...typography('Body', 200), ...share(3), color: theme.centerChannelColor},
  link: {color: theme.linkColor},
}));
