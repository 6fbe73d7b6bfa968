import {useState} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {Loading} from '@/components/states/loading';
import {VimbraIcon} from '@/components/vimbra_icon';
import {device} from '@/platform/device';
import {needsRefreshButton} from '@/platform/lists';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

type Props = {
  onRefresh: () => void;
  refreshing?: boolean;
  /** Where it would always be in sight, it shows only to whoever points at it or tabs to it. */
  isHiddenAtRest?: boolean;
};

/**
 * In a browser: stands in for pulling a list, which a mouse cannot, and shows a finger that its pull is at work.
 * Elsewhere it draws nothing. Lists keep themselves up to date, so it stays pale and in the corner.
 */
export function RefreshButton({onRefresh, refreshing, isHiddenAtRest}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const [isFocused, setIsFocused] = useState(false);
  const restOpacity = isHiddenAtRest ? 0 : 0.32;
  if (!needsRefreshButton) {
    return null;
  }
  if (!device.hasMouse() && !refreshing) {
    return <View style={styles.button} />;
  }
  return (
    <PressArea
      onPress={() => !refreshing && onRefresh()}
      onFocus={() => setIsFocused(true)}
      onBlur={() => setIsFocused(false)}
      accessibilityLabel={intl.formatMessage({id: 'generic.refresh', defaultMessage: 'Refresh'})}
      aria-busy={refreshing}
      style={styles.button}
      testID='refresh.button'
    >
      {({hovered}) =>
        refreshing ? (
          <Loading size='small' />
        ) : (
          <VimbraIcon
            name='refresh'
            size={14}
            color={changeOpacity(theme.centerChannelColor, hovered || isFocused ? 0.8 : restOpacity)}
          />
        )
      }
    </PressArea>
  );
}

const styles = StyleSheet.create({
  button: {alignSelf: 'flex-end', alignItems: 'center', justifyContent: 'center', width: 44, height: 24},
});
