import {driver} from './driver';

export interface LocaleDriver {
  deviceLanguageTags: () => string[];
  deviceTimeZone: () => string;
  loadFormattingData: (language: string) => void;
  declareLanguage: (language: string) => void;
  warmUpFormatting: () => void;
}

/** In the user's order; may be empty. */
export const deviceLanguageTags = driver.deviceLanguageTags;

export const deviceTimeZone = driver.deviceTimeZone;

/** Makes `Intl` ready for a language such as "pt", at once. */
export const loadFormattingData = driver.loadFormattingData;

/** Tells a browser what language the page is in: it reads it out, picks glyphs and breaks lines by that. */
export const declareLanguage = driver.declareLanguage;

/** Makes a browser load its data of all languages early. Otherwise, the first date on the screen would wait for it. */
export const warmUpFormatting = driver.warmUpFormatting;

/** "German" for "de" in English; nothing for an unknown code. */
export function languageName(code: string, inLocale: string): string | undefined {
  try {
    return new Intl.DisplayNames([inLocale], {type: 'language', fallback: 'none'}).of(code);
  } catch {
    return undefined;
  }
}
