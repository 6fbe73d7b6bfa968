import type {IntlConfig} from 'react-intl';

import {CATALOGUES, type Catalogue} from '@/assets/i18n/catalogues';
import en from '@/assets/i18n/en.json';
import {deviceLanguageTags, loadFormattingData} from '@/platform/locale';

import {logError} from './log';

// prettier-ignore
const SUPPORTED_LOCALES: ReadonlySet<string> = new Set([
  'bg', 'de', 'en', 'en-AU', 'es', 'fa', 'fr', 'hu', 'it', 'ja', 'ko',
  'nl', 'pl', 'pt-BR', 'ro', 'ru', 'sv', 'tr', 'uk', 'vi', 'zh-CN', 'zh-TW',
]);

/** The device's language, for whatever is shown outside a server's screens. A change counts from the next start. */
export const DEFAULT_LOCALE = getLocaleFromLanguage(deviceLanguageTags()[0] ?? 'en');

const loadedCatalogues = new Map<string, Catalogue>();
const formattingLocales = new Map<string, string>();

/** The supported locale that serves a language tag: the tag itself, else its language, else English. */
export function getLocaleFromLanguage(tag: string): string {
  return [tag, languageOf(tag)].find((code) => SUPPORTED_LOCALES.has(code)) ?? 'en';
}

export function getTranslations(locale: string): Catalogue {
  const code = getLocaleFromLanguage(locale);
  try {
    return loadedCatalogues.get(code) ?? loadTranslation(code);
  } catch (error) {
    logError('NO Translation found', error);
    return en;
  }
}

/** A text for places without a formatter. Its arguments stay in it as they are written. */
export function getLocalizedMessage(locale: string, id: string, defaultMessage = ''): string {
  return getTranslations(locale)[id] || defaultMessage;
}

/** A tag that formatters and collators accept: servers also store the likes of "en_US", on which they throw. */
export function formattingLocale(tag: string): string {
  let accepted = formattingLocales.get(tag);
  if (!accepted) {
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

function loadTranslation(code: string): Catalogue {
  // The English defaults are formatted by English rules in every language.
  loadFormattingData('en');
  loadFormattingData(languageOf(code));
  // Not `en` for a language without a catalogue: its texts would be put under that language's plural rules.
  const catalogue = CATALOGUES.get(code)?.() ?? {};
  loadedCatalogues.set(code, catalogue);
  return catalogue;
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
