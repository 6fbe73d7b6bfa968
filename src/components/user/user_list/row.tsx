import {memo, useRef} from 'react';
import {defineMessages} from 'react-intl';
import type {View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {SelectionMark} from '@/components/forms/selection_mark';
import {VimbraIcon} from '@/components/vimbra_icon';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {UserItem} from '../user_item';
import {LongPressTutorial} from './long_press_tutorial';
import type {Profile} from './sections';

type Props = {
  user: Profile;
  /** Set for the one row on which the tutorial teaches the long press. */
  highlight: boolean;
  selected: boolean;
  selectable: boolean;
  manageMode?: boolean;
  showManageMode?: boolean;
  onPress: (user: Profile) => unknown;
  onLongPress: (user: Profile) => unknown;
  testID: string;
};

const roles = defineMessages({
  admin: {id: 'mobile.manage_members.admin', defaultMessage: 'Admin'},
  member: {id: 'mobile.manage_members.member', defaultMessage: 'Member'},
});

export const UserListRow = memo(function UserListRow({user, selected, selectable, manageMode, ...props}: Props) {
  const styles = getStyles(useTheme());
  const view = useRef<View>(null);
  const isAvailable = selectable || selected;
  return (
    <>
      <UserItem
        user={user}
        showBadges
        disabled={!isAvailable}
        checked={manageMode ? undefined : selected}
        rightDecorator={
          manageMode
            ? props.showManageMode && <Role user={user} />
            : isAvailable && <SelectionMark selected={selected} />
        }
        onUserPress={props.onPress}
        onUserLongPress={props.onLongPress}
        viewRef={view}
        containerStyle={styles.row}
        testID={props.testID}
      />
      {props.highlight && <LongPressTutorial itemRef={view} />}
    </>
  );
});

function Role({user}: {user: Profile}) {
  const {role} = getStyles(useTheme());
  return (
    <>
      <FormattedText {...(user.scheme_admin ? roles.admin : roles.member)} style={role} />
      <VimbraIcon name='chevron-down' size={18} color={role.color} />
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {minHeight: 48, paddingHorizontal: 16},
  role: {...typography('Body', 100), color: dimmedColor(theme)},
}));
