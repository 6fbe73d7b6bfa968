// For translators: what a language still lacks, and putting texts into its catalogue.
//   npx tsx scripts/messages/translate.ts ru               the texts to translate, in English, as JSON
//   npx tsx scripts/messages/translate.ts ru part.json     enters the texts of a file like that, each at its place
//   npx tsx scripts/messages/check.ts                      what is wrong with them
// Vietnamese must be complete. What another catalogue lacks shows in English. Which marks and plural forms a language
// uses stands in languages.ts. The words of a catalogue agree with each other: read what it has before adding.
import {existsSync, readFileSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';

import {catalogueFile, LANGUAGES, missingTexts} from './languages';

const FOLDER = join(__dirname, '../../src/assets/i18n');

const [code, partFile] = process.argv.slice(2);
if (!Object.hasOwn(LANGUAGES, code)) {
  throw new Error(`Name one of these languages: ${Object.keys(LANGUAGES).join(' ')}`);
}
const file = join(FOLDER, catalogueFile(code));
const catalogue: Record<string, string> = existsSync(file) ? readJson(file) : {};

if (partFile) {
  const entries = Object.entries({...catalogue, ...readJson(partFile)});
  const sorted = entries.sort(([a], [b]) => (a < b ? -1 : 1));
  writeFileSync(file, `${JSON.stringify(Object.fromEntries(sorted), null, 2)}\n`);
} else {
  const english = readJson(join(FOLDER, 'en.json'));
  console.log(JSON.stringify(Object.fromEntries(missingTexts(catalogue, english)), null, 1));
}

function readJson(path: string): Record<string, string> {
  return JSON.parse(readFileSync(path, 'utf8'));
}
