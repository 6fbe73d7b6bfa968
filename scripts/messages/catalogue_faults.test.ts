/*
 * Feeds small Russian catalogues to faultsOfCatalogue and compares the faults it returns. ENGLISH
 * holds one text for each kind of rule: an argument with a code word, a plural, a space at the
 * end, a name, a tag and a plain word. The language rules are made up here as well, so changes to
 * the real entry for Russian do not touch these tests.
 */
import {faultsOfCatalogue} from './catalogue_faults';
import type {Language} from './languages';

const ENGLISH = {
  code: 'Use `submit` in {name}.',
  count: '{count, plural, =0 {None} one {# reply} other {# replies}}',
  lead: 'Learn more at ',
  'mobile.login_options.google': 'Google',
  rich: '<b>{name}</b> left',
  zone: 'Zone',
};
/**
 * Without `plurals`, the branches of `count` are judged by the general rule: those of Russian
 * itself, plus the exact ones of the English text.
 */
const RUSSIAN: Language = {sameAsEnglish: [], never: /…/};

/**
 * The indentation matters: ids are found only at the start of a line, so JSON on a single line
 * would be reported for its form.
 */
const check = (texts: Record<string, string>) =>
  faultsOfCatalogue('ru', RUSSIAN, JSON.stringify(texts, null, 2), ENGLISH);

test('a sound translation has no faults, and may leave out texts', () => {
  const count = '{count, plural, =0 {Нет} one {# ответ} few {# ответа} other {# ответов}}';
  expect(check({code: 'В {name} нужен `submit`.', count, rich: 'Ушёл <b>{name}</b>', zone: 'Пояс'})).toEqual([]);
});

// Both `count` and the Google login text are left out, but only `count` is a fault, because the
// other is listed among the names in languages.ts.
test('a complete translation may leave out only names', () => {
  const language: Language = {...RUSSIAN, isComplete: true};
  const texts = {code: 'В {name} нужен `submit`.', lead: 'Подробнее: ', rich: 'Ушёл <b>{name}</b>', zone: 'Пояс'};
  const faults = faultsOfCatalogue('ru', language, JSON.stringify(texts, null, 2), ENGLISH);
  expect(faults).toEqual([`lacks count (${JSON.stringify(ENGLISH.count)})`]);
});

// Each fault needs only to be among those returned, since one mistake can cause several: the
// quoted '{name}' is reported for its apostrophe and also for the argument that is thereby lost.
test.each([
  [{code: 'В {nam} нужен `submit`.'}, 'code has the arguments "nam", but "name" in English'],
  [{code: 'В {name} нужна `отправка`.'}, 'code has the marks ["`отправка`"], but ["`submit`"] in English'],
  [{code: 'В {name нужен `submit`.'}, 'code cannot be read'],
  [{code: "В '{name}' нужен `submit`."}, 'code has an apostrophe before a sign'],
  [{code: ''}, 'code is empty'],
  [{count: '{count, plural, two {# ответа} other {# ответов}}'}, 'count has the wrong branches for count'],
  [{count: 'Ответов: {count}'}, 'count has the wrong branches for count'],
  [{lead: 'Подробнее:'}, 'lead lacks the space at its end'],
  [{rich: '{name} ушёл'}, 'rich has the tags "", but "b" in English'],
  [{zone: 'Zone'}, 'zone reads as in English'],
  [{zone: 'Пояс…'}, 'zone has "…"'],
  [{zone: 'Пояс', code: 'В {name} нужен `submit`.'}, 'code comes a second time or out of order'],
  [{unknown: 'Текст'}, 'unknown is not in the English catalogue'],
])('%j is faulty', (texts: Record<string, string>, fault) => {
  expect(check(texts)).toContainEqual(expect.stringContaining(fault));
});
