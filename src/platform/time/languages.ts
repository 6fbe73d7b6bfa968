/*
 * Finds the `moment` language for a locale tag and loads its texts on first use, while the global
 * language stays English.
 */
import moment from 'moment';

/**
 * The keys are in lower case, as `moment` names them. Each path is written out because a bundler
 * cannot follow a computed `require`.
 */
const LANGUAGES = new Map<string, () => unknown>([
  ['bg', () => require('moment/locale/bg')],
  ['de', () => require('moment/locale/de')],
  ['en-au', () => require('moment/locale/en-au')],
  ['es', () => require('moment/locale/es')],
  ['fa', () => require('moment/locale/fa')],
  ['fr', () => require('moment/locale/fr')],
  ['hu', () => require('moment/locale/hu')],
  ['it', () => require('moment/locale/it')],
  ['ja', () => require('moment/locale/ja')],
  ['ko', () => require('moment/locale/ko')],
  ['nl', () => require('moment/locale/nl')],
  ['pl', () => require('moment/locale/pl')],
  ['pt-br', () => require('moment/locale/pt-br')],
  ['ro', () => require('moment/locale/ro')],
  ['ru', () => require('moment/locale/ru')],
  ['sv', () => require('moment/locale/sv')],
  ['tr', () => require('moment/locale/tr')],
  ['uk', () => require('moment/locale/uk')],
  ['vi', () => require('moment/locale/vi')],
  ['zh-cn', () => require('moment/locale/zh-cn')],
  ['zh-tw', () => require('moment/locale/zh-tw')],
]);

/** The date library's name for a language tag, with its texts loaded; English where it has none. */
export function dateLanguage(locale: string): string {
  const tag = locale.toLowerCase();
  // The full tag goes first, then the language alone: "pt-BR" gives "pt-br" and "de-AT" gives
  // "de", but "zh-HK" gives "zh", which has no entry and ends as "en".
  const name = LANGUAGES.has(tag) ? tag : tag.split('-')[0];
  const load = LANGUAGES.get(name);
  if (!load) {
    return 'en';
  }
  if (!moment.locales().includes(name)) {
    load();
    // Loading a language also makes it the global one.
    moment.locale('en');
  }
  return name;
}
