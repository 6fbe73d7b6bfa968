import {useIntl, type MessageDescriptor} from 'react-intl';
import {Text, View, type StyleProp, type TextStyle, type ViewStyle} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import type {ScreenName} from '@/constants/screens';
import type {UserModel} from '@/database/models/user';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {ProfilePicture} from '../profile_picture';
import {openUsersSheet} from './users_list';

type Props = {
  users: UserModel[];
  /** How many pictures are shown. */
  breakAt?: number;
  bottomSheetTitle: MessageDescriptor;
  channelId?: string;
  location: ScreenName;
  noBorder?: boolean;
  style?: StyleProp<ViewStyle>;
  avatarStyle?: StyleProp<ViewStyle>;
  overflowContainerStyle?: StyleProp<ViewStyle>;
  overflowItemStyle?: StyleProp<ViewStyle>;
  overflowTextStyle?: StyleProp<TextStyle>;
};

const SIZE = 24;
const HIGHEST_COUNT = 99;

/** A few overlapping pictures and the count of the rest. A press lists everybody. */
export function UserAvatarsStack({users, breakAt = 3, channelId, location, ...props}: Props) {
  const styles = getStyles(useTheme());
  const title = useIntl().formatMessage(props.bottomSheetTitle);
  const open = () => openUsersSheet(title, {users, channelId, location});

  const shown = users.slice(0, breakAt);
  const rest = Math.min(users.length - shown.length, HIGHEST_COUNT);
  const frameAt = (index: number) => [styles.frame, !props.noBorder && styles.border, index > 0 && styles.overlap];
  return (
    <TouchFeedback onPress={() => open()} style={props.style} accessibilityLabel={`${title}: ${users.length}`}>
      <View style={styles.row}>
        {shown.map((user, index) => (
          <View key={user.id} style={[frameAt(index), props.avatarStyle]}>
            <ProfilePicture author={user} size={SIZE} showStatus={false} />
          </View>
        ))}
        {rest > 0 && (
          <View style={[frameAt(shown.length), props.overflowContainerStyle]}>
            <View style={[styles.counter, props.overflowItemStyle]}>
              <Text style={[styles.count, props.overflowTextStyle]}>{`+${rest}`}</Text>
            </View>
          </View>
        )}
      </View>
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {flexDirection: 'row', alignItems: 'center'},
  frame: {borderRadius: SIZE, backgroundColor: theme.centerChannelBg},
  border: {borderWidth: 1, borderColor: theme.centerChannelBg},
  overlap: {marginLeft: -6},
  counter: {
    width: SIZE,
    height: SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: SIZE / 2,
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  count: {...typography('Body', 25, 'SemiBold'), color: changeOpacity(theme.centerChannelColor, 0.8)},
}));
