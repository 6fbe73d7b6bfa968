/*
 * Lists servers by display name on a picker page and reports the one that is pressed. It keeps no
 * choice and does not close itself, so its owner has to do both in onChoose. Servers that cannot
 * take a share stay in the list.
 */
import {useIntl} from 'react-intl';
import {FlatList, Text, View} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {PAGE_COLUMN} from '@/constants/view';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {sortServersByDisplayName} from '@/utils/servers';
import {shownAddress} from '@/utils/url/parse';

import {PickerPage} from './page';
import type {Target} from './targets';

/**
 * A choice is reported by address alone, so an owner that needs more of the target must look it up
 * again.
 */
type Props = {targets: readonly Target[]; onBack: () => void; onChoose: (serverUrl: string) => void};

export function ServerPicker({targets, onBack, onChoose}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  // Copies each target and repeats its address as url, which the key and the press below read.
  // Since the address is the key, no two targets may have the same one.
  const servers = targets.map((target) => ({...target, url: target.serverUrl}));
  return (
    <PickerPage
      title={intl.formatMessage({id: 'share_extension.servers_screen.title', defaultMessage: 'Select server'})}
      onBack={onBack}
    >
      <FlatList
        data={sortServersByDisplayName(servers, intl)}
        keyExtractor={({url}) => url}
        renderItem={({item}) => <ServerRow server={item} onPress={() => onChoose(item.url)} />}
        contentContainerStyle={styles.column}
      />
    </PickerPage>
  );
}

/**
 * A closed server shows in three ways: the row is disabled, so onPress is not called, it is
 * dimmed, and a third line gives the reason. For an open one the style entry is false, which React
 * Native ignores.
 */
function ServerRow({server, onPress}: {server: Target; onPress: () => void}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  return (
    <TouchFeedback
      litOnHover
      isFlush
      disabled={server.isClosed}
      onPress={onPress}
      style={[styles.row, server.isClosed && styles.closed]}
      testID={`share_extension.server.${server.displayName}`}
    >
      <VimbraIcon name='server-variant' size={36} color={dimmedColor(theme)} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {server.displayName}
        </Text>
        <Text numberOfLines={1} style={styles.address}>
          {shownAddress(server.serverUrl)}
        </Text>
        {server.isClosed && (
          <Text style={styles.address}>
            {intl.formatMessage({
              id: 'share_extension.server_item.zero_persistence_unavailable',
              defaultMessage: 'Sharing unavailable for this server',
            })}
          </Text>
        )}
      </View>
    </TouchFeedback>
  );
}

/**
 * Rows have a minHeight and no fixed height, because the third line of a closed server or a larger
 * font needs more room.
 */
const getStyles = makeStyleSheetFromTheme((theme) => ({
  column: {...PAGE_COLUMN, paddingVertical: 12},
  row: {minHeight: 72, flexDirection: 'row', alignItems: 'center', gap: 20, paddingVertical: 8},
  closed: {opacity: 0.48},
  texts: {flex: 1},
  name: {...typography('Body', 200, 'SemiBold'), color: theme.centerChannelColor},
  address: {...typography('Body', 75), color: dimmedColor(theme)},
}));
