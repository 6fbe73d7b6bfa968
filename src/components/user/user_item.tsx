import type {ReactNode, Ref} from 'react';
import {useIntl} from 'react-intl';
import {Text, View, type LayoutChangeEvent, type StyleProp, type ViewStyle} from 'react-native';

import {CustomStatusEmoji} from '@/components/emoji/custom_status_emoji';
import {AgentTag, BotTag, GuestTag} from '@/components/labels/tag';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {useActiveCustomStatus} from '@/components/user/use_active_custom_status';
import {VimbraIcon} from '@/components/vimbra_icon';
import {aroundText} from '@/constants/view';
import {useObserved, useObservedAll, useRecord} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeCurrentUserId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {AnyUser} from '@/utils/fields';
import {nonBreakingString} from '@/utils/text';
import {isolated, isRightToLeft} from '@/utils/text_direction';
import {displayUsername, isBot, isDeactivated, isGuest, isShared, markAsOwnName} from '@/utils/user';

import {ProfilePicture} from './profile_picture';

type UserItemProps<User extends AnyUser> = {
  user?: User;
  /** The size of the picture. */
  size?: number;
  /** Shows the tags of agents, bots and guests. */
  showBadges?: boolean;
  isAgent?: boolean;
  /** Dims the row but lets it be pressed, so that the list can explain why. */
  disabled?: boolean;
  rightDecorator?: ReactNode;
  FooterComponent?: ReactNode;
  onUserPress?: (user: User) => unknown;
  onUserLongPress?: (user: User) => unknown;
  onLayout?: (event: LayoutChangeEvent) => void;
  viewRef?: Ref<View>;
  containerStyle?: StyleProp<ViewStyle>;
  /** Set for a row that can be ticked. A screen reader then says whether it is. */
  checked?: boolean;
  testID?: string;
};

/** The row of every list of people. */
export function UserItem<User extends AnyUser>(props: UserItemProps<User>) {
  const {size = 24, onUserPress, onUserLongPress, checked, viewRef} = props;
  const styles = getStyles(useTheme());
  const user = useRecord(props.user);
  const testID = `${props.testID ?? 'user_item'}.${user?.id}`;
  const row = (
    <View ref={viewRef} style={[styles.row, props.disabled && styles.disabled, props.containerStyle]}>
      <ProfilePicture author={user} size={size} showStatus={false} testID={`${testID}.profile_picture`} />
      <View style={styles.column}>
        <View style={styles.line}>
          <Name user={user} testID={testID} />
          {user && <Marks user={user} showBadges={props.showBadges} isAgent={props.isAgent} testID={testID} />}
          {props.rightDecorator ? <View style={styles.decorator}>{props.rightDecorator}</View> : null}
        </View>
        {props.FooterComponent}
      </View>
    </View>
  );

  if (!user || !(onUserPress || onUserLongPress)) {
    return (
      <View onLayout={props.onLayout} testID={testID}>
        {row}
      </View>
    );
  }
  return (
    <TouchFeedback
      litOnHover
      isFlush
      role={checked === undefined ? 'button' : 'checkbox'}
      aria-checked={checked}
      onPress={() => onUserPress?.(user)}
      onLongPress={onUserLongPress && (() => onUserLongPress(user))}
      onLayout={props.onLayout}
      testID={testID}
    >
      {row}
    </TouchFeedback>
  );
}

function Name({user, testID}: {user?: AnyUser; testID: string}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const currentUserId = useObserved(() => observeCurrentUserId(database), [database]);

  const displayName = displayUsername(user, intl.locale);
  const name = user && user.id === currentUserId ? markAsOwnName(intl, displayName) : displayName;
  const handle = `@${user?.username}`;
  // Beside an Arabic name, the "@" would stand at the wrong end.
  const username = isRightToLeft(name) ? isolated(handle) : handle;
  const aside = (text: string, id: string) => (
    <Text style={styles.aside} testID={`${testID}.${id}`}>
      {nonBreakingString(` ${text}`)}
    </Text>
  );
  return (
    <Text numberOfLines={1} style={styles.name} testID={`${testID}.display_name`}>
      {nonBreakingString(name)}
      {user?.username && user.username !== displayName ? aside(username, 'username') : null}
      {user &&
        isDeactivated(user) &&
        aside(intl.formatMessage({id: 'mobile.user_list.deactivated', defaultMessage: 'Deactivated'}), 'deactivated')}
    </Text>
  );
}

function Marks({
  user,
  showBadges,
  isAgent,
  testID,
}: {
  user: AnyUser;
  showBadges?: boolean;
  isAgent?: boolean;
  testID: string;
}) {
  const theme = useTheme();
  const {database} = useServer();
  const config = useObservedAll(
    () => ({
      hasCustomStatuses: observeConfigBooleanValue(database, 'EnableCustomUserStatuses'),
      hidesGuestTags: observeConfigBooleanValue(database, 'HideGuestTags'),
    }),
    [database],
  );
  const status = useActiveCustomStatus(config?.hasCustomStatuses && !isBot(user) ? user : undefined);
  return (
    <>
      {showBadges && isAgent && <AgentTag testID={`${testID}.agent.tag`} />}
      {showBadges && !isAgent && isBot(user) && <BotTag testID={`${testID}.bot.tag`} />}
      {showBadges && config?.hidesGuestTags === false && isGuest(user.roles) && (
        <GuestTag testID={`${testID}.guest.tag`} />
      )}
      <CustomStatusEmoji customStatus={status} />
      {isShared(user) && <VimbraIcon name='circle-multiple-outline' size={16} color={theme.centerChannelColor} />}
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {minHeight: 16 + aroundText(24), flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 6},
  disabled: {opacity: 0.32},
  column: {flex: 1},
  line: {flexDirection: 'row', alignItems: 'center', gap: 4},
  name: {...typography('Body', 200), flexShrink: 1, color: theme.centerChannelColor},
  aside: {...typography('Body', 100), color: changeOpacity(theme.centerChannelColor, 0.8)},
  decorator: {marginLeft: 'auto', flexDirection: 'row', alignItems: 'center'},
}));
