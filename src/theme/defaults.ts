import {THEMES, type Theme} from '@/constants/themes';
import {device} from '@/platform/device';

import {blendColors, isColor, isVisibleOn, opaque} from './colors';

const BUILT_IN_BY_TYPE = new Map<unknown, Theme>([
  ...Object.values(THEMES).map((theme) => [theme.type, theme] as const),
  // Older clients have stored these themes under these names.
  ['Tavrinelle', THEMES.denim],
  ['Organization', THEMES.sapphire],
  ['Tavrinelle Dark', THEMES.indigo],
  ['Windows Dark', THEMES.onyx],
]);

/** The fields that hold no colour. */
const NAMES = new Set(['type', 'codeTheme']);

/** For where no user has chosen a theme. */
export function getDefaultThemeByAppearance(): Theme {
  return device.colorScheme() === 'dark' ? THEMES.veskDark : THEMES.vesk;
}

/** Makes a whole theme of a stored one, which may be old, partial, or only the name of a built-in one. */
export function setThemeDefaults(stored: Record<string, unknown>): Theme {
  const builtIn = BUILT_IN_BY_TYPE.get(stored.type);
  if (builtIn) {
    return builtIn;
  }

  const texts = textFieldsOf(stored);
  const {type: _, ...defaults} = THEMES.vesk;
  const theme = {...defaults, ...texts};
  if (!texts.mentionBg && texts.mentionBj) {
    theme.mentionBg = texts.mentionBj;
  }
  if (!texts.sidebarTeamBarBg && texts.sidebarHeaderBg) {
    theme.sidebarTeamBarBg = blendColors(texts.sidebarHeaderBg, '#000000', 0.2, {asHex: true});
  }
  const seen = {...theme, ...asSeen(theme)};
  // Nobody would find the way from a blank page to the settings or to another server.
  const isVisible =
    isVisibleOn(seen.centerChannelBg, seen.centerChannelColor) && isVisibleOn(seen.sidebarBg, seen.sidebarText);
  return isVisible ? seen : THEMES.vesk;
}

/** Makes all colours opaque, and keeps their look on the grounds. What would show through those is unknown. */
function asSeen(theme: Theme): Record<string, string> {
  const [sidebar, center] = [theme.sidebarBg, theme.centerChannelBg].map((ground) => opaque(ground));
  return Object.fromEntries(
    Object.entries(theme)
      .filter(([field, value]) => value && !NAMES.has(field))
      .map(([field, color]) => [field, opaque(color, field.startsWith('sidebar') ? sidebar : center)]),
  );
}

/** Takes names and colours only: a server chooses what is stored, and other servers' pages are drawn in it, too. */
function textFieldsOf(stored: Record<string, unknown>): Record<string, string> {
  return Object.fromEntries(
    Object.entries(stored).flatMap(([field, value]) =>
      typeof value === 'string' && (!value || NAMES.has(field) || isColor(value))
        ? [[field, field in THEMES.vesk ? value.toLowerCase() : value]]
        : [],
    ),
  );
}
