import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {ScrollView, View} from 'react-native';

import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import {type IconName, VimbraIcon} from '../vimbra_icon';
import {Cell} from './cells';
import type {EmojiSectionItem} from './sections';

export const CATEGORY_BAR_HEIGHT = 55;

type Props = {
  sections: EmojiSectionItem[];
  currentKey?: string;
  onSelect: (key: string) => void;
  before?: ReactNode;
  after?: ReactNode;
};

export function EmojiCategoryBar({sections, currentKey, onSelect, before, after}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  return (
    <View style={styles.bar} testID='emoji_picker.category_bar'>
      {before && <View style={[styles.side, styles.before]}>{before}</View>}
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps='handled'
        contentContainerStyle={styles.strip}
      >
        {sections.map(({key, icon, title}) => (
          <BarButton
            key={key}
            icon={icon}
            label={intl.formatMessage(title)}
            isCurrent={key === currentKey}
            onPress={() => onSelect(key)}
          />
        ))}
      </ScrollView>
      {after && <View style={[styles.side, styles.after]}>{after}</View>}
    </View>
  );
}

type ButtonProps = {icon: IconName; label: string; isCurrent?: boolean; onPress: () => void};

export function BarButton({icon, label, isCurrent, onPress}: ButtonProps) {
  const theme = useTheme();
  const styles = getStyles(theme);
  return (
    <Cell
      onPress={onPress}
      accessibilityLabel={label}
      aria-current={isCurrent}
      style={[styles.button, isCurrent && styles.current]}
    >
      <VimbraIcon name={icon} size={20} color={isCurrent ? theme.buttonBg : dimmedColor(theme)} />
    </Cell>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => {
  const borderColor = changeOpacity(theme.centerChannelColor, 0.08);
  return {
    bar: {
      height: CATEGORY_BAR_HEIGHT,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 8,
      borderTopWidth: 1,
      borderColor,
      backgroundColor: theme.centerChannelBg,
    },
    strip: {flexGrow: 1, justifyContent: 'space-evenly', gap: 2},
    side: {borderColor},
    before: {borderRightWidth: 1, paddingRight: 4, marginRight: 4},
    after: {borderLeftWidth: 1, paddingLeft: 4, marginLeft: 4},
    button: {width: 32, height: 32},
    current: {backgroundColor: changeOpacity(theme.buttonBg, 0.08)},
  };
});
