import {Platform, type ViewStyle} from 'react-native';

/**
 * For a view with a `maxHeight` whose content is measured. On a phone "hidden" would squeeze a long text to that
 * height, while "scroll" clips it without scrolling.
 */
export const CLIPPED: ViewStyle = {overflow: Platform.OS === 'web' ? 'hidden' : 'scroll'};

/**
 * Like `CLIPPED`, for as long as the content fits. The area in which a button can be pressed may reach beyond the view,
 * and with "hidden" the browser would scroll there when the button gets the focus.
 */
export const UNCUT = {overflow: Platform.OS === 'web' ? 'clip' : 'scroll'} as ViewStyle;

type WideParts = Record<'outer' | 'inner' | 'wide' | 'margin', ViewStyle>;

const BROWSER_PARTS = {
  outer: {overflowX: 'auto'},
  inner: {overflowX: 'visible', overflowY: 'visible'},
  wide: {width: 'max-content', minWidth: '100%'},
  margin: {position: 'sticky', left: 0, zIndex: 1},
};

/**
 * For something wide and long, in a horizontal scroll view (`inner`) inside a vertical one (`outer`). In a browser the
 * outer one scrolls both ways, because the inner one's scrollbar would lie at the very bottom, out of sight. `margin`
 * stays at the left.
 */
export const SCROLLING_BOTH_WAYS: Partial<WideParts> = Platform.OS === 'web' ? (BROWSER_PARTS as WideParts) : {};
