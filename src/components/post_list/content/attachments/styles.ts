import {changeOpacity, dimmedColor} from '@/theme/colors';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {textSize, typography} from '@/theme/typography';

export const getStyles = makeStyleSheetFromTheme((theme) => ({
  stack: {gap: 8},
  box: {
    gap: 8,
    padding: 12,
    maxWidth: 700,
    borderWidth: 1,
    borderLeftWidth: 3,
    borderColor: changeOpacity(theme.centerChannelColor, 0.15),
  },
  top: {flexDirection: 'row', gap: 12},
  fill: {flex: 1, minWidth: 0},
  text: {...typography(), ...textSize(15, 20), lineHeight: undefined, color: theme.centerChannelColor},
  title: {...typography('Heading', 100, 'SemiBold'), color: theme.centerChannelColor},
  link: {color: theme.linkColor},
  byline: {flexDirection: 'row', alignItems: 'center', gap: 5},
  bylineIcon: {width: 12, height: 12},
  bylineText: {...typography('Body', 50), flexShrink: 1, color: dimmedColor(theme)},
  thumbnail: {width: 45, height: 45},
  fieldTitle: {...typography('Body', 100, 'SemiBold'), marginBottom: 2, color: theme.centerChannelColor},
  button: {paddingHorizontal: 12, paddingVertical: 8, alignItems: 'center', justifyContent: 'center', borderRadius: 4},
  disabledButton: {backgroundColor: changeOpacity(theme.buttonBg, 0.3)},
  label: {...typography('Body', 100, 'SemiBold'), ...textSize(15, 20), maxWidth: '100%', textAlign: 'center'},
}));
