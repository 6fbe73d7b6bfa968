import type {Theme} from '@/constants/themes';
import {blendColors, isLight} from '@/theme/colors';
import {oncePer} from '@/utils/functions';

type CallsTheme = Theme & {callsBg: string; callsBadgeBg: string};

/** The same record for the same theme, so that styles made from it last. */
export const makeCallsTheme = oncePer((theme: Theme): CallsTheme => ({...theme, ...coloursOf(theme)}));

/** A dark relative of the sidebar's colour: everything in a call is white on it. */
function coloursOf({sidebarBg, onlineIndicator}: Theme) {
  const callsBg = blendColors(sidebarBg, '#000000', isLight(sidebarBg) ? 0.85 : 0.4, {asHex: true});
  // That of a dark theme is dark, for its bright buttons.
  const buttonColor = '#ffffff';
  return {
    callsBg,
    callsBadgeBg: blendColors(callsBg, buttonColor, 0.16, {asHex: true}),
    buttonColor,
    // White stands on it, too.
    onlineIndicator: isLight(onlineIndicator)
      ? blendColors(onlineIndicator, '#000000', 0.4, {asHex: true})
      : onlineIndicator,
  };
}
