import {Text, View} from 'react-native';

import {PressableOpacity} from '@/components/press/pressable_opacity';
import {VimbraIcon} from '@/components/vimbra_icon';
import {THEMES, type Theme} from '@/constants/themes';
import {useIsTablet} from '@/platform/device';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {ThemeThumbnail} from './theme_thumbnail';

export function ThemeTiles({allowedKeys, onPick}: {allowedKeys: string[]; onPick: (theme: Theme) => void}) {
  const styles = getStyles(useTheme());
  const width = useIsTablet() ? '25%' : '50%';
  const themes = Object.entries(THEMES).filter(([key]) => allowedKeys.includes(key));
  return (
    <View style={styles.tiles}>
      {themes.map(([key, theme]) => (
        <View key={key} style={[styles.cell, {width}]}>
          <ThemeTile label={key.charAt(0).toUpperCase() + key.slice(1)} theme={theme} onPress={() => onPick(theme)} />
        </View>
      ))}
    </View>
  );
}

function ThemeTile({label, theme, onPress}: {label: string; theme: Theme; onPress: () => void}) {
  const active = useTheme();
  const styles = getStyles(active);
  const isSelected = active.type?.toLowerCase() === theme.type?.toLowerCase();
  return (
    <PressableOpacity role='radio' aria-checked={isSelected} accessibilityLabel={label} onPress={onPress}>
      <View style={[styles.picture, isSelected && styles.selected]}>
        <ThemeThumbnail theme={theme} />
        {isSelected && <VimbraIcon name='check-circle' style={styles.check} />}
      </View>
      <Text style={styles.label}>{label}</Text>
    </PressableOpacity>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  tiles: {flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: -8, marginBottom: 22},
  cell: {padding: 8},
  picture: {
    aspectRatio: 184 / 138,
    overflow: 'hidden',
    borderWidth: 2,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
  },
  selected: {borderColor: theme.buttonBg},
  check: {position: 'absolute', right: 5, bottom: 5, fontSize: 31, color: theme.sidebarTextActiveBorder},
  label: {...typography('Body', 200), marginTop: 8, color: theme.centerChannelColor},
}));
