import {Text, View} from 'react-native';

import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type Props = {text: string; icon?: IconName; label?: string; testID: string};

/** A line that stands among rows of people. After a label the text is stressed. */
export function TextItem({text, icon, label, testID}: Props) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.row} testID={testID}>
      {icon && (
        <View style={styles.disc}>
          <VimbraIcon name={icon} size={14} style={styles.icon} />
        </View>
      )}
      <Text numberOfLines={1} style={styles.line}>
        {label ? (
          <>
            {label} <Text style={styles.stressed}>{text}</Text>
          </>
        ) : (
          text
        )}
      </Text>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {flexDirection: 'row', alignItems: 'center', gap: 12, height: 40},
  disc: {
    width: 24,
    height: 24,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  icon: {color: dimmedColor(theme)},
  line: {...typography('Body', 200), flex: 1, color: theme.centerChannelColor},
  stressed: typography('Body', 200, 'SemiBold'),
}));
