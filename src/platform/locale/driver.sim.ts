import {createFact} from '@/platform/signal';

import type {LocaleDriver} from '.';

// The zone of the process, so that plain dates agree with zoned ones.
const TIME_ZONE = Intl.DateTimeFormat().resolvedOptions().timeZone;

let languages = ['en-US'];

const timeZone = createFact('time zone', TIME_ZONE);

export const driver: LocaleDriver = {
  deviceLanguageTags: () => languages,
  deviceTimeZone: timeZone.get,
  // Node brings the data of all languages.
  loadFormattingData() {},
  declareLanguage() {},
  warmUpFormatting() {},
};

export const control = {
  setTimeZone: timeZone.set,
  setLanguage(tag: string) {
    languages = [tag];
  },
  reset() {
    languages = ['en-US'];
    timeZone.set(TIME_ZONE);
  },
};
