import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {switchToGlobalDrafts} from '@/actions/local/team_screen';
import {ShortcutRow} from '@/components/channel_row/shortcut_row';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import type {Unsent} from '@/database/queries/unsent';
import {useServerUrl} from '@/database/server_context';
import {changeOpacity, readableWith} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

/** Shown while something is unsent, or while its screen is open beside the list. */
export function DraftsButton({isActive, unsent}: {isActive: boolean; unsent: Unsent}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const {drafts, scheduledPosts, canSchedule} = unsent;
  if (!isActive && drafts.length === 0 && !(canSchedule && scheduledPosts.length > 0)) {
    return null;
  }
  return (
    <ShortcutRow
      icon='send-outline'
      label={intl.formatMessage({id: 'drafts', defaultMessage: 'Drafts'})}
      onPress={() => switchToGlobalDrafts(serverUrl)}
      isActive={isActive}
      testID='channel_list.drafts.button'
    >
      <Counter icon='pencil-outline' count={drafts.length} />
      <Counter
        icon='clock-send-outline'
        count={scheduledPosts.length}
        hasError={scheduledPosts.some(({errorCode}) => errorCode)}
      />
    </ShortcutRow>
  );
}

function Counter({icon, count, hasError}: {icon: IconName; count: number; hasError?: boolean}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  if (count === 0) {
    return null;
  }
  const color = changeOpacity(theme.sidebarText, hasError ? 1 : 0.64);
  return (
    <View style={[styles.counter, hasError && styles.failed]}>
      <VimbraIcon name={icon} size={14} color={color} />
      <Text style={[styles.count, {color}]}>{count}</Text>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  counter: {flexDirection: 'row', alignItems: 'center', gap: 4, marginLeft: 8},
  failed: {
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 10,
    backgroundColor: readableWith(theme.sidebarText, theme.dndIndicator),
  },
  count: typography('Body', 75, 'SemiBold'),
}));
