import type {LocaleDriver} from '.';

export const driver: LocaleDriver = {
  deviceLanguageTags: () => [...navigator.languages],
  deviceTimeZone: () => Intl.DateTimeFormat().resolvedOptions().timeZone,
  // A browser brings the data of all languages.
  loadFormattingData() {},
};
