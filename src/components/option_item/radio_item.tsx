import {View} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import {VimbraIcon} from '../vimbra_icon';

type Props = {
  selected?: boolean;
  /** Shows a check mark instead of a dot. */
  checkedBody?: boolean;
  testID?: string;
};

export function RadioItem({selected, checkedBody, testID}: Props) {
  const styles = getStyles(useTheme());
  return (
    <View style={[styles.ring, selected && styles.selected, selected && checkedBody && styles.filled]} testID={testID}>
      {selected && (checkedBody ? <VimbraIcon name='check' style={styles.check} /> : <View style={styles.dot} />)}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  ring: {
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    marginRight: 16,
    borderWidth: 2,
    borderRadius: 12,
    borderColor: changeOpacity(theme.centerChannelColor, 0.6),
  },
  selected: {borderColor: theme.buttonBg},
  filled: {backgroundColor: theme.buttonBg},
  // The dot is drawn as a border, because the system's high-contrast colours remove backgrounds.
  dot: {width: 12, height: 12, borderWidth: 6, borderRadius: 6, borderColor: theme.buttonBg},
  check: {fontSize: 16, color: theme.buttonColor},
}));
