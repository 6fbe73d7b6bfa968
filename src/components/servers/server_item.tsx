import {useRef, useState} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {spokenName} from '@/components/channel_row/spoken_name';
import {type ServerBadges, useServerBadges} from '@/components/push_badge/use_server_badges';
import {Loading} from '@/components/states/loading';
import {SwipeRow} from '@/components/swipe_row';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Events} from '@/constants/events';
import {aroundText} from '@/constants/view';
import {useRecord} from '@/database/hooks';
import type {ServersModel} from '@/database/models/app/servers';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {shownServerName} from '@/utils/servers';
import {shownAddress} from '@/utils/url/parse';

import {ServerIcon} from './server_icon';
import {SwipeTutorial} from './swipe_tutorial';
import {showActionsOf, useServerActions} from './use_server_actions';
import {ConnectionWarning, PushWarning, usePushWarning} from './warnings';

const ROW_HEIGHT = 32 + aroundText(40);
const ROW_GAP = 12;
const GLYPH_SIZE = 36;

type Props = {
  server: ServersModel;
  isActive: boolean;
  /** Whether the tutorial points at this row. */
  highlight: boolean;
};

export function ServerItem({server, isActive, highlight}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {url, lastActiveAt} = useRecord(server);
  const badges = useServerBadges({onlyServer: url, exceptServer: isActive ? url : undefined});
  const pushWarning = usePushWarning(server);
  const {switching, enter, actions} = useServerActions(server, isActive);
  const row = useRef<View>(null);
  const [isOpen, setIsOpen] = useState(false);
  useAppEvent(Events.SWIPEABLE, (openedUrl) => setIsOpen(openedUrl === url));

  const isSignedIn = lastActiveAt > 0;
  const name = shownServerName(server, intl);
  const label = isSignedIn
    ? spokenName(intl, name, badges.unread, badges.mentions)
    : intl.formatMessage({id: 'servers.name_logged_out', defaultMessage: '{name}, logged out'}, {name});

  return (
    <View style={styles.item}>
      <View ref={row} collapsable={false}>
        <SwipeRow
          name={name}
          actions={actions}
          isOpen={isOpen}
          onOpenChange={(opens) => showActionsOf(opens ? url : '')}
          onPress={enter}
          accessibilityLabel={label}
          style={[styles.row, isActive && styles.activeRow]}
        >
          <View style={styles.glyph}>
            {switching ? <Loading size='large' /> : <Glyph badges={badges} isSignedIn={isSignedIn} />}
          </View>
          <View style={[styles.texts, !isSignedIn && styles.signedOut]}>
            <View style={styles.nameLine}>
              <Text numberOfLines={1} style={styles.name}>
                {name}
              </Text>
              {pushWarning && <VimbraIcon name='alert-outline' size={14} color={theme.errorTextColor} />}
            </View>
            <Text numberOfLines={1} style={styles.address}>
              {shownAddress(url)}
            </Text>
          </View>
        </SwipeRow>
      </View>
      {pushWarning && <PushWarning message={pushWarning} />}
      {isSignedIn && <ConnectionWarning serverUrl={url} />}
      {highlight && <SwipeTutorial serverUrl={url} row={row} />}
    </View>
  );
}

function Glyph({badges, isSignedIn}: {badges: ServerBadges; isSignedIn: boolean}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const color = dimmedColor(theme);
  return (
    <>
      <View style={!isSignedIn && styles.signedOut}>
        <ServerIcon
          badges={badges}
          size={GLYPH_SIZE}
          iconColor={color}
          isOnCenterBg
          badgeBorderColor={theme.centerChannelBg}
        />
      </View>
      {!isSignedIn && (
        <View style={styles.signedOutMark}>
          <VimbraIcon name='alert-circle-outline' size={18} color={color} />
        </View>
      )}
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  item: {gap: 6, marginBottom: ROW_GAP},
  row: {
    height: ROW_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 20,
    paddingLeft: 15,
    borderWidth: 3,
    borderColor: 'transparent',
    borderRadius: 8,
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.04),
  },
  activeRow: {borderColor: theme.sidebarTextActiveBorder},
  glyph: {width: GLYPH_SIZE},
  signedOut: {opacity: 0.5},
  signedOutMark: {position: 'absolute', top: -5, right: -7, borderRadius: 9, backgroundColor: theme.centerChannelBg},
  texts: {flex: 1},
  nameLine: {flexDirection: 'row', alignItems: 'center', gap: 6},
  name: {...typography('Body', 200, 'SemiBold'), flexShrink: 1, color: theme.centerChannelColor},
  address: {...typography('Body', 75), color: dimmedColor(theme)},
}));
