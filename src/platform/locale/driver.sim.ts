import {createFact} from '@/platform/signal';

import type {LocaleDriver} from '.';

// The zone of the process, so that plain dates agree with zoned ones.
const TIME_ZONE = Intl.DateTimeFormat().resolvedOptions().timeZone;

const timeZone = createFact('time zone', TIME_ZONE);

export const driver: LocaleDriver = {
  deviceLanguageTags: () => ['en-US'],
  deviceTimeZone: timeZone.get,
  // Node brings the data of all languages.
  loadFormattingData() {},
  declareLanguage() {},
  warmUpFormatting() {},
};

export const control = {
  setTimeZone: timeZone.set,
  reset() {
    timeZone.set(TIME_ZONE);
  },
};
