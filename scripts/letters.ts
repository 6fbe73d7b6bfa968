// Writes the letters of all scripts, as this Node knows them, in the form of a pattern's character class:
//   node --import tsx scripts/letters.ts
import {writeFileSync} from 'node:fs';
import {join} from 'node:path';

const LAST_CODE_POINT = 0x10ffff;

const isLetter = (code: number) => /\p{L}/u.test(String.fromCodePoint(code));
const escape = (code: number) => `\\u{${code.toString(16)}}`;

let ranges = '';
for (let code = 0; code < LAST_CODE_POINT; code++) {
  if (isLetter(code)) {
    const first = code;
    while (isLetter(code + 1)) {
      code++;
    }
    ranges += first === code ? escape(code) : `${escape(first)}-${escape(code)}`;
  }
}

const table = {unicode: process.versions.unicode, ranges};
writeFileSync(join(__dirname, '../src/utils/letters.json'), `${JSON.stringify(table, null, 2)}\n`);
