// Checks every text in the code against the English catalogue, and the translated catalogues against that and against
// the rules of their languages.
import {existsSync, readdirSync, readFileSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';
import {parseArgs} from 'node:util';

import {faultsOfCatalogue} from './catalogue_faults';
import {findMessages, type MessageUse} from './find_messages';
import {catalogueFile, LANGUAGES, missingTexts} from './languages';

const {values: options, positionals} = parseArgs({options: {add: {type: 'boolean'}}, allowPositionals: true});
/**
 * A folder given on the command line takes the place of the repository, which is how the tests run
 * this on a tree of their own.
 */
const root = positionals[0] ?? join(__dirname, '../..');
const cataloguePath = join(root, 'src/assets/i18n/en.json');
const catalogue = new Map<string, string>(Object.entries(JSON.parse(readFileSync(cataloguePath, 'utf8'))));
const sizeBefore = catalogue.size;

/**
 * The code must be checked before the translations: with --add, faultOf puts new texts into
 * `catalogue`, and the translations are then held against the enlarged one. A new text thus shows
 * at once as lacking in a language that must be complete.
 */
const faults = [...sourceFiles().flatMap(faultsOfFile), ...Object.keys(LANGUAGES).flatMap(faultsOfTranslation)];
if (catalogue.size > sizeBefore) {
  writeCatalogue();
  console.log(`Added ${catalogue.size - sizeBefore} to the catalogue.`);
}
hintAtMissing();
console.log(faults.join('\n') || `All texts in the code agree with the ${catalogue.size} of the catalogue.`);
// Setting the code instead of calling process.exit lets the output be written to its end.
process.exitCode = faults.length > 0 ? 1 : 0;

function sourceFiles(): string[] {
  // Leaves out tests and type declarations: view.tsx is taken, view.test.tsx and view.d.ts are
  // not. Sorting keeps the report in the same order on each run, and decides which file comes
  // first when --add meets a new id.
  return readdirSync(join(root, 'src'), {recursive: true, encoding: 'utf8'})
    .filter((name) => /(?<!\.test|\.d)\.tsx?$/.test(name))
    .map((name) => join('src', name))
    .sort();
}

function faultsOfFile(file: string): string[] {
  const code = readFileSync(join(root, file), 'utf8');
  // A cheap look at the text spares parsing most likely needless: without one of these two words
  // findMessages has nothing to find.
  if (!/defaultMessage|getLocalizedMessage/.test(code)) {
    return [];
  }
  try {
    return findMessages(code, file).flatMap((use) => {
      const fault = faultOf(use);
      return fault ? [`${file}:${use.line} ${fault}`] : [];
    });
  } catch (error) {
    // A file that cannot be parsed becomes a fault of its own, so the remaining files are still
    // checked.
    return [`${file} cannot be read: ${String(error)}`];
  }
}

function faultOf({id, defaultMessage}: MessageUse): string | undefined {
  if (id === undefined || defaultMessage === undefined) {
    return 'id and defaultMessage must both be written out';
  }
  // The first use of a new id decides its text. A later use with another text is then reported as
  // differing from the catalogue.
  if (options.add && !catalogue.has(id)) {
    catalogue.set(id, defaultMessage);
  }
  const text = catalogue.get(id);
  if (text === undefined) {
    return `${id} is not in the catalogue (--add writes it there)`;
  }
  if (text !== defaultMessage) {
    return `${id} reads ${JSON.stringify(defaultMessage)}, but ${JSON.stringify(text)} in the catalogue`;
  }
  return undefined;
}

/** Only mentions what is missing: a translation may come later than its text. */
function hintAtMissing() {
  // English variants are passed over because they hold only what differs, and complete languages
  // because their gaps are already faults. A language without a file gives no hint.
  const lacking = Object.entries(LANGUAGES).flatMap(([code, {isEnglish, isComplete}]) => {
    const json = isEnglish || isComplete ? undefined : readTranslation(code);
    const missing = json ? missingTexts(JSON.parse(json), Object.fromEntries(catalogue)) : [];
    return missing.length > 0 ? [`${code} (${missing.length})`] : [];
  });
  if (lacking.length > 0) {
    console.log(`Hint: texts are still to be translated for ${lacking.join(', ')}: see scripts/messages/translate.ts`);
  }
}

function readTranslation(code: string): string | undefined {
  const path = join(root, 'src/assets/i18n', catalogueFile(code));
  return existsSync(path) ? readFileSync(path, 'utf8') : undefined;
}

/**
 * A language whose file does not exist has no faults, even if it is marked as complete.
 */
function faultsOfTranslation(code: string): string[] {
  const json = readTranslation(code);
  if (json === undefined) {
    return [];
  }
  return faultsOfCatalogue(code, LANGUAGES[code], json, Object.fromEntries(catalogue)).map(
    (fault) => `src/assets/i18n/${catalogueFile(code)} ${fault}`,
  );
}

function writeCatalogue() {
  // The English catalogue follows the collator, which puts "post_list.end" before "post.pin". The
  // translated ones go by code units, where "." comes before "_", so the two orders must not be
  // swapped.
  const collator = new Intl.Collator('en');
  const entries = [...catalogue].sort(([a], [b]) => collator.compare(a, b));
  writeFileSync(cataloguePath, `${JSON.stringify(Object.fromEntries(entries), null, 2)}\n`);
}
