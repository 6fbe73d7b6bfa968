import {createFact} from '@/platform/signal';

import type {LocaleDriver} from '.';

const LANGUAGES = ['en-US'];
// The zone of the process, so that plain dates agree with zoned ones.
const TIME_ZONE = Intl.DateTimeFormat().resolvedOptions().timeZone;

const languages = createFact('languages', LANGUAGES);
const timeZone = createFact('time zone', TIME_ZONE);

export const driver: LocaleDriver = {
  deviceLanguageTags: languages.get,
  deviceTimeZone: timeZone.get,
  // Node brings the data of all languages.
  loadFormattingData() {},
  declareLanguage() {},
};

export const control = {
  setLanguages: languages.set,
  setTimeZone: timeZone.set,
  reset() {
    languages.set(LANGUAGES);
    timeZone.set(TIME_ZONE);
  },
};
