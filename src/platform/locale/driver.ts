// Each of these does something only if the phone's script engine lacks the feature.
import '@formatjs/intl-locale/polyfill.js';
import '@formatjs/intl-pluralrules/polyfill.js';
import '@formatjs/intl-listformat/polyfill.js';
import '@formatjs/intl-relativetimeformat/polyfill.js';
import '@formatjs/intl-displaynames/polyfill.js';
import {getCalendars, getLocales} from 'expo-localization';

import type {LocaleDriver} from '.';
import {FORMATTING_DATA} from './formatting_data';
import {usualTag} from './language_tag';

export const driver: LocaleDriver = {
  deviceLanguageTags: () => getLocales().map(({languageTag}) => usualTag(languageTag)),
  deviceTimeZone: () => getCalendars()[0].timeZone ?? 'UTC',
  loadFormattingData(language) {
    // A text without a translation is formatted by English rules.
    FORMATTING_DATA.get('en')?.();
    FORMATTING_DATA.get(language)?.();
  },
  declareLanguage() {},
  warmUpFormatting() {},
};
