import type {LocaleDriver} from '.';

export const driver: LocaleDriver = {
  deviceLanguageTags: () => [...navigator.languages],
  deviceTimeZone: () => Intl.DateTimeFormat().resolvedOptions().timeZone,
  // A browser brings the data of all languages.
  loadFormattingData() {},
  declareLanguage(language) {
    const {documentElement: page} = document;
    page.lang = language;
    // Left alone, a browser breaks Korean lines within words.
    page.style.wordBreak = language === 'ko' ? 'keep-all' : '';
  },
  /** Runs in a worker. The browser then keeps the data for all threads of the page. */
  warmUpFormatting() {
    new Worker(URL.createObjectURL(new Blob(['Intl.DateTimeFormat(); close()'])));
  },
};
