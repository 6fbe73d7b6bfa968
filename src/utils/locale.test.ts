import {createIntl} from 'react-intl';

import {CATALOGUES} from '@/assets/i18n/catalogues';
import en from '@/assets/i18n/en.json';

import {getIntlConfig, getLocaleFromLanguage, getLocalizedMessage, getTranslations} from './locale';
import {writeLine} from './log';

const logged = jest.fn();
beforeEach(() => writeLine.fill(logged.mockClear()));

test.each([
  ['de-DE', 'de'],
  ['en-AU', 'en-AU'],
  ['en-GB', 'en'],
  ['pt-BR', 'pt-BR'],
  ['pt-PT', 'en'],
  ['pt-br', 'en'],
  ['zh-Hans-CN', 'en'],
  ['constructor', 'en'],
  ['', 'en'],
])('the tag "%s" is served by %s', (tag, locale) => {
  expect(getLocaleFromLanguage(tag)).toBe(locale);
});

test('a catalogue is loaded once, and what it lacks or leaves empty shows in English', () => {
  const load = jest.fn(() => ({hello: 'Hallo {name}', empty: ''}));
  CATALOGUES.set('de', load);
  const texts = ['hello', 'empty', 'absent'].map((id) => getLocalizedMessage('de-AT', id, 'English'));
  expect(texts).toEqual(['Hallo {name}', 'English', 'English']);
  expect(load).toHaveBeenCalledTimes(1);
});

test('a catalogue that cannot be loaded gives English and a log entry', () => {
  CATALOGUES.set('fr', () => JSON.parse('{'));
  expect(getTranslations('fr')).toBe(en);
  expect(logged.mock.calls).toEqual([['error', expect.stringContaining('NO Translation found')]]);
});

test.each(['en', 'vi', 'en_US', ''])('English counts come out right, and silently, in the locale "%s"', (locale) => {
  const id = 'channel_header.member_count';
  expect(createIntl(getIntlConfig(locale)).formatMessage({id, defaultMessage: en[id]}, {count: 1})).toBe('1 member');
  expect(logged).not.toHaveBeenCalled();
});

test('every English text can be formatted', () => {
  const intl = createIntl(getIntlConfig('en'));
  for (const [id, text] of Object.entries(en)) {
    const values = [...text.matchAll(/([{<])(\w+)/g)].map(([, opening, name]) => [name, opening === '<' ? String : 1]);
    intl.formatMessage({id}, Object.fromEntries(values));
  }
  expect(logged.mock.calls).toEqual([]);
});
