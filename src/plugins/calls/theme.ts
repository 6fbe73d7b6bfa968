import type {Theme} from '@/constants/themes';
import {blendColors, isLight} from '@/theme/colors';
import {oncePer} from '@/utils/functions';

type CallsTheme = Theme & {callsBg: string; callsBadgeBg: string};

/** Gives the same record for the same theme, so that styles made from it are not made anew. */
export const makeCallsTheme = oncePer((theme: Theme): CallsTheme => ({...theme, ...coloursOf(theme)}));

/** The ground is a dark shade of the sidebar's colour, on which everything can be white. */
function coloursOf({sidebarBg, onlineIndicator}: Theme) {
  const callsBg = blendColors(sidebarBg, '#000000', isLight(sidebarBg) ? 0.85 : 0.4, {asHex: true});
  // Not taken from the theme: a dark theme has dark text on bright buttons.
  const buttonColor = '#ffffff';
  return {
    callsBg,
    callsBadgeBg: blendColors(callsBg, buttonColor, 0.16, {asHex: true}),
    buttonColor,
    // White text stands on this colour, too.
    onlineIndicator: isLight(onlineIndicator)
      ? blendColors(onlineIndicator, '#000000', 0.4, {asHex: true})
      : onlineIndicator,
  };
}
