import {emptyServerDatabase, storeRows} from '@test/server_database';

import {QX_TABLES} from '@/constants/database';
import {name, sql} from '@/database/records/sql';
import {containsWords, matchesWordPrefix} from '@/utils/search_words';

import {containing, sqlWordPrefixMatch} from './search_words';

test.each([
  {value: 'Đặng Văn', term: 'dang', inMemory: true, inSql: 'start'},
  {value: 'Đặng Văn', term: ' VĂN ', inMemory: true, inSql: 'later word'},
  {value: 'Đức Nguyễn Văn', term: 'nguyen van duc', inMemory: true, inSql: 'later word'},
  {value: 'Đức Nguyễn Văn', term: 'nguyen an', inMemory: false, inSql: ''},
  {value: 'bo bo', term: 'bo', inMemory: true, inSql: 'start'},
  {value: 'xbo bo', term: 'bo', inMemory: true, inSql: 'later word'},
  {value: 'jean-luc', term: 'luc', inMemory: true, inSql: 'later word'},
  {value: 'alucard', term: 'luc', inMemory: false, inSql: ''},
  {value: '(luc)', term: 'luc', inMemory: true, inSql: ''},
  {value: '😀luc', term: 'luc', inMemory: true, inSql: ''},
  {value: 'Müller', term: 'mull', inMemory: true, inSql: 'start'},
  {value: 'Müller', term: 'MÜLL', inMemory: true, inSql: 'start'},
  {value: 'Отдел Кадров', term: 'кадр', inMemory: true, inSql: 'later word'},
  {value: '한국 팀', term: '한국', inMemory: true, inSql: 'start'},
  {value: '伟 李', term: '李伟', inMemory: true, inSql: 'later word'},
  {value: '민준 김', term: '김민준', inMemory: true, inSql: 'later word'},
  {value: '이 김민준', term: '민준', inMemory: false, inSql: ''},
  {value: 'anna', term: '東京', inMemory: false, inSql: ''},
  {value: 'Đặng', term: 'đặng'.normalize('NFD'), inMemory: true, inSql: 'start'},
  {value: 'Biuro Łódź', term: 'lodz', inMemory: true, inSql: 'later word'},
  {value: "O'Neil", term: "o'neil", inMemory: true, inSql: 'start'},
  {value: 'Company', term: 'c++', inMemory: false, inSql: ''},
  {value: 'anna', term: 'a*z', inMemory: false, inSql: ''},
  {value: 'anna', term: ' ', inMemory: true, inSql: 'start'},
  {value: 'anna', term: 'a'.repeat(900), inMemory: false, inSql: ''},
])(
  'a search matches "$value" only at the start of a word, in memory and in SQL (%#)',
  async ({value, term, inMemory, inSql}) => {
    const users = (await emptyServerDatabase()).table(QX_TABLES.SERVER.USER);
    await storeRows(users, {nickname: value});
    const count = (prefixOnly: boolean) =>
      users.where(sqlWordPrefixMatch(sql`${name('nickname')}`, term, prefixOnly)).fetchCount();

    expect(matchesWordPrefix([undefined, value], term)).toBe(inMemory);
    expect([await count(true), await count(false)]).toEqual([
      Number(inSql === 'start'),
      Number(inSql === 'later word'),
    ]);
  },
);

test.each([
  {value: 'Team Müller', term: 'muller', found: true},
  {value: 'Các Dự Án', term: 'dự án', found: true},
  {value: 'Các Dự Án', term: 'DU AN', found: true},
  {value: 'Các Dự Án', term: 'an du', found: true},
  {value: 'Các Dự Án', term: 'an moi', found: false},
  {value: 'muller', term: 'müller', found: true},
  {value: 'ops_50-Жук', term: '50 жук', found: true},
  {value: 'anna', term: 'a*a', found: false},
  {value: 'anna', term: 'a[a-z]n', found: false},
  {value: 'anna', term: '', found: true},
  {value: '展開と発注', term: '開発', found: false},
  {value: '新製品開発', term: '開発', found: true},
  {value: '伟 李', term: '李伟', found: true},
])('"$term" anywhere in "$value": $found', async ({value, term, found}) => {
  const users = (await emptyServerDatabase()).table(QX_TABLES.SERVER.USER);
  await storeRows(users, {nickname: value});
  expect(await users.where({nickname: containing(term)}).fetchCount()).toBe(Number(found));
  expect(containsWords([value], term)).toBe(found);
});
