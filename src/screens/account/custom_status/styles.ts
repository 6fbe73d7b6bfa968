import {COLUMN} from '@/constants/view';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

/** The tinted page and the blocks of rows that both status screens are made of. */
export const getPageStyles = makeStyleSheetFromTheme((theme) => {
  const borderColor = changeOpacity(theme.centerChannelColor, 0.1);
  return {
    page: {flex: 1, backgroundColor: changeOpacity(theme.centerChannelColor, 0.03)},
    content: {...COLUMN, gap: 32, paddingVertical: 32},
    // Where the column fills the page, its side borders lie outside.
    block: {marginHorizontal: -1, borderWidth: 1, borderColor, backgroundColor: theme.centerChannelBg},
    fieldFrame: {borderColor: changeOpacity(theme.centerChannelColor, 0.6)},
    row: {minHeight: 50, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16},
    divider: {height: 1, marginLeft: 16, backgroundColor: borderColor},
    dividerAfterEmoji: {height: 1, marginLeft: 52, backgroundColor: borderColor},
    text: {...typography('Body', 200), color: theme.centerChannelColor},
    note: {...typography('Body', 100), color: dimmedColor(theme)},
    fill: {flex: 1},
  };
});
