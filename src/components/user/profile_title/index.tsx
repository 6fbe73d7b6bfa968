import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {BotTag, GuestTag, Tag} from '@/components/labels/tag';
import {aroundText} from '@/constants/view';
import {useRecord} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {useIsTablet} from '@/platform/device';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {displayUsername} from '@/utils/user';

import {UserProfileAvatar} from './avatar';

type AdminRoles = {isSystemAdmin?: boolean; isTeamAdmin?: boolean; isChannelAdmin?: boolean};

type Props = AdminRoles & {
  user: UserModel;
  /** The picture and name that an integration's post showed as its author, and whether the server allows that. */
  userIconOverride?: string;
  usernameOverride?: string;
  enablePostIconOverride?: boolean;
  enablePostUsernameOverride?: boolean;
  headerText?: string;
  imageSize?: number;
  hideGuestTags: boolean;
};

const adminTags = defineMessages({
  isSystemAdmin: {id: 'user_profile.system_admin', defaultMessage: 'System Admin'},
  isTeamAdmin: {id: 'user_profile.team_admin', defaultMessage: 'Team Admin'},
  isChannelAdmin: {id: 'user_profile.channel_admin', defaultMessage: 'Channel Admin'},
});

const HIGHEST_ROLE_FIRST = ['isSystemAdmin', 'isTeamAdmin', 'isChannelAdmin'] as const;

export function UserProfileTitle({headerText, imageSize = 96, userIconOverride, usernameOverride, ...props}: Props) {
  const styles = getStyles(useTheme());
  const {locale} = useIntl();
  const isTablet = useIsTablet();
  const user = useRecord(props.user);
  const overriddenName = props.enablePostUsernameOverride ? usernameOverride : undefined;
  const name = overriddenName || displayUsername(user, locale, {useFallback: false});
  const isUsername = Boolean(overriddenName) || name === user.username;
  return (
    <>
      {Boolean(headerText) && (
        <Text role='heading' style={styles.heading}>
          {headerText}
        </Text>
      )}
      <View style={[styles.row, isTablet && styles.tabletRow]}>
        <UserProfileAvatar
          user={user}
          name={name}
          size={imageSize}
          overrideUrl={props.enablePostIconOverride ? userIconOverride : undefined}
        />
        <View style={styles.names}>
          <UserProfileTag
            {...props}
            isBot={user.isBot || Boolean(userIconOverride || usernameOverride)}
            showGuestTag={user.isGuest && !props.hideGuestTags}
          />
          <Text role='heading' numberOfLines={2} style={styles.name} testID='user_profile.display_name'>
            {isUsername ? `@${name}` : name}
          </Text>
          {!isUsername && (
            <Text numberOfLines={1} style={styles.username} testID='user_profile.username'>
              {`@${user.username}`}
            </Text>
          )}
        </View>
      </View>
    </>
  );
}

function UserProfileTag({isBot, showGuestTag, ...roles}: AdminRoles & {isBot: boolean; showGuestTag: boolean}) {
  if (isBot) {
    return <BotTag testID='user_profile.tag' />;
  }
  if (showGuestTag) {
    return <GuestTag testID='user_profile.tag' />;
  }
  const role = HIGHEST_ROLE_FIRST.find((name) => roles[name]);
  return role ? <Tag message={adminTags[role]} uppercase testID='user_profile.tag' /> : null;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  heading: {...typography('Heading', 600), marginBottom: 20, color: theme.centerChannelColor},
  row: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 24, rowGap: 12, marginBottom: 20},
  tabletRow: {marginTop: 20},
  // In large letters, the names stand below the picture.
  names: {flexGrow: 1, flexShrink: 1, flexBasis: aroundText(160), alignItems: 'flex-start', gap: 2},
  name: {...typography('Heading', 600), maxWidth: '100%', color: theme.centerChannelColor},
  username: {...typography('Body', 200), maxWidth: '100%', color: dimmedColor(theme)},
}));
