import type {IntlConfig} from 'react-intl';

import {CATALOGUES, type Catalogue} from '@/assets/i18n/catalogues';
import en from '@/assets/i18n/en.json';
import {deviceLanguageTags, loadFormattingData} from '@/platform/locale';

import {logError} from './log';
import {withTimeLimit} from './promises';

/** The device's language when the app started. Used where there is no account. */
export const DEFAULT_LOCALE = deviceLocale();

const LONGEST_CATALOGUE_WAIT_MS = 2000;

const NO_TEXTS: Catalogue = {};
const loadedCatalogues = new Map<string, Catalogue>([['en', en]]);
const formattingLocales = new Map<string, string>();

/** The language that the device is set to now. */
export function deviceLocale(): string {
  return getLocaleFromLanguage(deviceLanguageTags()[0] ?? 'en');
}

/** The supported locale that serves a language tag: the tag itself, else its language, else English. */
export function getLocaleFromLanguage(tag: string): string {
  return [tag, languageOf(tag)].find((code) => CATALOGUES.has(code)) ?? 'en';
}

/** Reads the texts of a locale, so that its first screen can show them. Gives nothing when they are there already. */
export function loadTranslation(locale: string): Promise<void> | undefined {
  const code = getLocaleFromLanguage(locale);
  const load = CATALOGUES.get(code);
  if (!load || loadedCatalogues.has(code)) {
    return undefined;
  }
  const loading = load().then((file) => void loadedCatalogues.set(code, file.default));
  return withTimeLimit(loading, LONGEST_CATALOGUE_WAIT_MS).catch((error) => logError('NO Translation found', error));
}

/** No texts until they are loaded. English ones would be formatted by the plural rules of the locale. */
function getTranslations(locale: string): Catalogue {
  return loadedCatalogues.get(getLocaleFromLanguage(locale)) ?? NO_TEXTS;
}

/** A text for places without a formatter. Its arguments stay in it as they are written. */
export function getLocalizedMessage(locale: string, id: string, defaultMessage = ''): string {
  return getTranslations(locale)[id] || defaultMessage;
}

/**
 * A tag that formatters and collators accept, and for which the language's data are loaded. Servers may store tags like
 * "en_US", on which they would throw.
 */
export function formattingLocale(tag: string): string {
  let accepted = formattingLocales.get(tag);
  if (!accepted) {
    loadFormattingData(languageOf(getLocaleFromLanguage(tag)));
    accepted = isWellFormed(tag) ? tag : getLocaleFromLanguage(tag);
    formattingLocales.set(tag, accepted);
  }
  return accepted;
}

/** What every formatter of messages is made from, inside a screen or outside. */
export function getIntlConfig(locale: string): IntlConfig {
  return {
    locale: formattingLocale(locale),
    messages: getTranslations(locale),
    defaultLocale: 'en',
    onError: logFormattingError,
  };
}

export function languageOf(tag: string): string {
  return tag.split('-')[0];
}

function isWellFormed(tag: string): boolean {
  try {
    Intl.getCanonicalLocales(tag);
    return true;
  } catch {
    return false;
  }
}

function logFormattingError(error: Error & {code: string}) {
  // Translations are partial, and the English default is what is meant to show then.
  if (error.code !== 'MISSING_TRANSLATION') {
    logError('Failed to format a message', error);
  }
}
