/** The bundler needs each file's name. When first loaded, a file gives its data to the polyfill, if there is one. */
export const FORMATTING_DATA = new Map<string, () => unknown>([
  [
    'bg',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/bg.js'),
      require('@formatjs/intl-listformat/locale-data/bg.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/bg.js'),
      require('@formatjs/intl-displaynames/locale-data/bg.js'),
    ],
  ],
  [
    'de',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/de.js'),
      require('@formatjs/intl-listformat/locale-data/de.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/de.js'),
      require('@formatjs/intl-displaynames/locale-data/de.js'),
    ],
  ],
  [
    'en',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/en.js'),
      require('@formatjs/intl-listformat/locale-data/en.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/en.js'),
      require('@formatjs/intl-displaynames/locale-data/en.js'),
    ],
  ],
  [
    'es',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/es.js'),
      require('@formatjs/intl-listformat/locale-data/es.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/es.js'),
      require('@formatjs/intl-displaynames/locale-data/es.js'),
    ],
  ],
  [
    'fa',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/fa.js'),
      require('@formatjs/intl-listformat/locale-data/fa.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/fa.js'),
      require('@formatjs/intl-displaynames/locale-data/fa.js'),
    ],
  ],
  [
    'fr',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/fr.js'),
      require('@formatjs/intl-listformat/locale-data/fr.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/fr.js'),
      require('@formatjs/intl-displaynames/locale-data/fr.js'),
    ],
  ],
  [
    'hu',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/hu.js'),
      require('@formatjs/intl-listformat/locale-data/hu.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/hu.js'),
      require('@formatjs/intl-displaynames/locale-data/hu.js'),
    ],
  ],
  [
    'it',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/it.js'),
      require('@formatjs/intl-listformat/locale-data/it.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/it.js'),
      require('@formatjs/intl-displaynames/locale-data/it.js'),
    ],
  ],
  [
    'ja',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/ja.js'),
      require('@formatjs/intl-listformat/locale-data/ja.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/ja.js'),
      require('@formatjs/intl-displaynames/locale-data/ja.js'),
    ],
  ],
  [
    'ko',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/ko.js'),
      require('@formatjs/intl-listformat/locale-data/ko.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/ko.js'),
      require('@formatjs/intl-displaynames/locale-data/ko.js'),
    ],
  ],
  [
    'nl',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/nl.js'),
      require('@formatjs/intl-listformat/locale-data/nl.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/nl.js'),
      require('@formatjs/intl-displaynames/locale-data/nl.js'),
    ],
  ],
  [
    'pl',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/pl.js'),
      require('@formatjs/intl-listformat/locale-data/pl.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/pl.js'),
      require('@formatjs/intl-displaynames/locale-data/pl.js'),
    ],
  ],
  [
    'pt',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/pt.js'),
      require('@formatjs/intl-listformat/locale-data/pt.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/pt.js'),
      require('@formatjs/intl-displaynames/locale-data/pt.js'),
    ],
  ],
  [
    'ro',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/ro.js'),
      require('@formatjs/intl-listformat/locale-data/ro.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/ro.js'),
      require('@formatjs/intl-displaynames/locale-data/ro.js'),
    ],
  ],
  [
    'ru',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/ru.js'),
      require('@formatjs/intl-listformat/locale-data/ru.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/ru.js'),
      require('@formatjs/intl-displaynames/locale-data/ru.js'),
    ],
  ],
  [
    'sv',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/sv.js'),
      require('@formatjs/intl-listformat/locale-data/sv.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/sv.js'),
      require('@formatjs/intl-displaynames/locale-data/sv.js'),
    ],
  ],
  [
    'tr',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/tr.js'),
      require('@formatjs/intl-listformat/locale-data/tr.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/tr.js'),
      require('@formatjs/intl-displaynames/locale-data/tr.js'),
    ],
  ],
  [
    'uk',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/uk.js'),
      require('@formatjs/intl-listformat/locale-data/uk.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/uk.js'),
      require('@formatjs/intl-displaynames/locale-data/uk.js'),
    ],
  ],
  [
    'vi',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/vi.js'),
      require('@formatjs/intl-listformat/locale-data/vi.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/vi.js'),
      require('@formatjs/intl-displaynames/locale-data/vi.js'),
    ],
  ],
  [
    'zh',
    () => [
      require('@formatjs/intl-pluralrules/locale-data/zh.js'),
      require('@formatjs/intl-listformat/locale-data/zh.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/zh.js'),
      require('@formatjs/intl-displaynames/locale-data/zh.js'),
      // Taiwan's script, which does not fall back to the above.
      require('@formatjs/intl-listformat/locale-data/zh-Hant.js'),
      require('@formatjs/intl-relativetimeformat/locale-data/zh-Hant.js'),
      require('@formatjs/intl-displaynames/locale-data/zh-Hant.js'),
    ],
  ],
]);
