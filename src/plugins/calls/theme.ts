import type {Theme} from '@/constants/themes';
import {blendColors, isLight} from '@/theme/colors';

export type CallsTheme = Theme & {callsBg: string; callsBadgeBg: string};

const callsThemes = new WeakMap<Theme, CallsTheme>();

/** The same record for the same theme, so that styles made from it last. */
export function makeCallsTheme(theme: Theme): CallsTheme {
  const made = callsThemes.get(theme) ?? {...theme, ...coloursOf(theme)};
  callsThemes.set(theme, made);
  return made;
}

/** A dark relative of the sidebar's colour: everything in a call is white on it. */
function coloursOf({sidebarBg}: Theme) {
  const callsBg = blendColors(sidebarBg, '#000000', isLight(sidebarBg) ? 0.85 : 0.4, {asHex: true});
  return {callsBg, callsBadgeBg: blendColors(callsBg, '#ffffff', 0.16, {asHex: true})};
}
