import {changeOpacity, dimmedColor} from '@/theme/colors';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

export const getStyles = makeStyleSheetFromTheme((theme) => {
  const borderColor = changeOpacity(theme.centerChannelColor, 0.16);
  return {
    page: {gap: 16, padding: 16},
    panel: {gap: 12, padding: 12, borderWidth: 1, borderRadius: 8, borderColor},
    section: {gap: 8},
    divided: {paddingTop: 12, borderTopWidth: 1, borderColor},
    row: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8},
    node: {paddingVertical: 6, paddingHorizontal: 10, borderWidth: 1, borderRadius: 4, borderColor},
    selected: {borderColor: theme.buttonBg, backgroundColor: changeOpacity(theme.buttonBg, 0.08)},
    children: {gap: 4, marginLeft: 12},
    title: {...typography('Heading', 200), color: theme.centerChannelColor},
    heading: {...typography('Body', 100, 'SemiBold'), color: theme.centerChannelColor},
    text: {...typography('Body', 100), color: theme.centerChannelColor},
    hint: {...typography('Body', 75), color: dimmedColor(theme)},
    error: {...typography('Body', 100), color: theme.errorTextColor},
  };
});
