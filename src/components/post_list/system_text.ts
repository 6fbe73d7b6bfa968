import type {Theme} from '@/constants/themes';
import {dimmedColor} from '@/theme/colors';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

const getStyles = makeStyleSheetFromTheme((theme) => ({
  text: {...typography('Body', 200), color: dimmedColor(theme)},
}));

/** The dimmed text in which the system speaks. */
export function getSystemTextStyle(theme: Theme) {
  return getStyles(theme).text;
}
