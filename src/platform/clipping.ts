import {Platform, type ViewStyle} from 'react-native';

/**
 * For a view with a `maxHeight` whose content is measured. On a phone "hidden" would squeeze a long text to that
 * height, while "scroll" clips it without scrolling.
 */
export const CLIPPED: ViewStyle = {overflow: Platform.OS === 'web' ? 'hidden' : 'scroll'};
