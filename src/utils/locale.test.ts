import {createIntl} from 'react-intl';

import {CATALOGUES} from '@/assets/i18n/catalogues';
import en from '@/assets/i18n/en.json';

import {getIntlConfig, getLocaleFromLanguage, getLocalizedMessage, loadTranslation} from './locale';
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

test('a catalogue is loaded once, and what it lacks or leaves empty shows in English', async () => {
  const load = jest.fn(async () => ({default: {hello: 'Hallo {name}', empty: ''}}));
  CATALOGUES.set('de', load);
  await loadTranslation('de-AT');
  expect(loadTranslation('de')).toBeUndefined();
  const texts = ['hello', 'empty', 'absent'].map((id) => getLocalizedMessage('de-AT', id, 'English'));
  expect(texts).toEqual(['Hallo {name}', 'English', 'English']);
  expect(load).toHaveBeenCalledTimes(1);
});

test('a catalogue that cannot be loaded gives English and a log entry, and is tried again', async () => {
  const load = jest.fn().mockRejectedValueOnce(new Error('offline'));
  CATALOGUES.set('fr', load.mockResolvedValue({default: {hello: 'Bonjour'}}));
  await loadTranslation('fr');
  expect(getLocalizedMessage('fr', 'hello', 'Hello')).toBe('Hello');
  expect(logged.mock.calls).toEqual([['error', expect.stringContaining('NO Translation found')]]);
  await loadTranslation('fr');
  expect(getLocalizedMessage('fr', 'hello', 'Hello')).toBe('Bonjour');
});

test('every language has its catalogue', async () => {
  const catalogues = await Promise.all([...CATALOGUES.values()].map((load) => load()));
  expect(catalogues).toHaveLength(21);
});

test.each(['en', 'vi', 'en_US', ''])(
  'English counts come out right, and silently, in the locale "%s"',
  async (locale) => {
    await loadTranslation(locale);
    const untranslated = {id: 'in.no.catalogue', defaultMessage: en['channel_header.member_count']};
    expect(createIntl(getIntlConfig(locale)).formatMessage(untranslated, {count: 1})).toBe('1 member');
    expect(logged).not.toHaveBeenCalled();
  },
);

test('every English text can be formatted', () => {
  const intl = createIntl(getIntlConfig('en'));
  for (const [id, text] of Object.entries(en)) {
    const values = [...text.matchAll(/([{<])(\w+)/g)].map(([, opening, name]) => [name, opening === '<' ? String : 1]);
    intl.formatMessage({id}, Object.fromEntries(values));
  }
  expect(logged.mock.calls).toEqual([]);
});
