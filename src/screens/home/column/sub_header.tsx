import {useIntl} from 'react-intl';
import {View} from 'react-native';
import Animated, {useAnimatedStyle, withTiming} from 'react-native-reanimated';

import {showUnreadChannelsOnly} from '@/actions/local/channel_unread';
import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {HOME_PADDING} from '@/constants/view';
import {useObservedAll} from '@/database/hooks';
import {observeOnlyUnreads} from '@/database/queries/system';
import {useServer, useServerUrl} from '@/database/server_context';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {observeUnreadsOnTop} from '../categories/observe_rows';

const HEIGHT = 40;
const GAP = 8;
const FOLD = {duration: 300};

export function SubHeader() {
  const {database} = useServer();
  const styles = getStyles(useTheme());
  const filter = useObservedAll(
    () => ({onlyUnreads: observeOnlyUnreads(database), unreadsOnTop: observeUnreadsOnTop(database)}),
    [database],
  );
  return (
    <View style={styles.line}>
      {filter && <UnreadFilter {...filter} />}
      <SearchField />
    </View>
  );
}

function UnreadFilter({onlyUnreads, unreadsOnTop}: {onlyUnreads: boolean; unreadsOnTop: boolean}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const styles = getStyles(useTheme());
  // With unread channels on top, nobody needs the filter. But one that is on must stay, so that it can be turned off.
  const isOffered = onlyUnreads || !unreadsOnTop;
  const folding = useAnimatedStyle(() => ({
    width: withTiming(isOffered ? HEIGHT + GAP : 0, FOLD),
    opacity: withTiming(isOffered ? 1 : 0, FOLD),
  }));
  return (
    <Animated.View aria-hidden={!isOffered} style={[styles.filterBox, folding]}>
      <TouchFeedback
        role='switch'
        aria-checked={onlyUnreads}
        accessibilityLabel={intl.formatMessage({id: 'channel_list.only_unreads', defaultMessage: 'Show only unreads'})}
        disabled={!isOffered}
        onPress={() => showUnreadChannelsOnly(serverUrl, !onlyUnreads)}
        style={[styles.field, styles.filter, onlyUnreads && styles.filterOn]}
        testID='channel_list_subheader.unread_filter.button'
      >
        <VimbraIcon name='filter-variant' style={onlyUnreads ? styles.filterIconOn : styles.filterIcon} />
      </TouchFeedback>
    </Animated.View>
  );
}

function SearchField() {
  const styles = getStyles(useTheme());
  return (
    <TouchFeedback
      onPress={() => navigateToScreen(Screens.FIND_CHANNELS)}
      style={[styles.field, styles.search]}
      testID='channel_list_subheader.search_field.button'
    >
      <VimbraIcon name='magnify' style={styles.hint} />
      <FormattedText
        id='channel_list.find_channels'
        defaultMessage='Find channels...'
        numberOfLines={1}
        style={[styles.hint, styles.text]}
      />
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  line: {...HOME_PADDING, flexDirection: 'row', marginTop: 20, marginBottom: 12},
  field: {
    height: HEIGHT,
    alignItems: 'center',
    borderRadius: 8,
    backgroundColor: changeOpacity(theme.sidebarText, 0.12),
  },
  filterBox: {overflow: 'hidden'},
  filter: {width: HEIGHT, justifyContent: 'center'},
  filterOn: {backgroundColor: theme.sidebarText},
  filterIcon: {color: changeOpacity(theme.sidebarText, 0.56)},
  filterIconOn: {color: changeOpacity(theme.sidebarBg, 0.56)},
  search: {flex: 1, flexDirection: 'row', gap: 6, paddingHorizontal: 8},
  hint: {color: changeOpacity(theme.sidebarText, 0.8)},
  text: {...typography('Body', 200), flexShrink: 1},
}));
