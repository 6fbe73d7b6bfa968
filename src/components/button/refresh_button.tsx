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
  /** Shows the button only while the mouse is over it or it has the focus. */
  isHiddenAtRest?: boolean;
};

/**
 * Refreshes a list in a browser, where a mouse cannot pull it, and shows that a pull by touch is at work. Elsewhere it
 * draws nothing. Lists keep themselves up to date, so the button is pale and stays in the corner.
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
