/*
 * Runs check.ts as a separate process, the way it is run from the command line, on a small source
 * tree made for each test. What it prints, its exit status and the catalogue it leaves behind are
 * then compared. The tree has no translated catalogues, so all the faults come from the code in
 * view.tsx.
 */
import {spawnSync} from 'node:child_process';
import {mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync} from 'node:fs';
import {tmpdir} from 'node:os';
import {join} from 'node:path';

/**
 * Writes each entry of `lines` as one line of view.tsx, so a reported line number is the entry's
 * position counted from 1. The child keeps the current working directory, from which Node finds
 * `tsx`.
 */
function check(lines: string[], ...options: string[]) {
  const root = mkdtempSync(join(tmpdir(), 'messages-'));
  const cataloguePath = join(root, 'src/assets/i18n/en.json');
  try {
    mkdirSync(join(root, 'src/assets/i18n'), {recursive: true});
    writeFileSync(cataloguePath, JSON.stringify({'post.pin': 'Pin it'}));
    writeFileSync(join(root, 'src/view.tsx'), lines.join('\n'));
    const command = ['--import', 'tsx', join(__dirname, 'check.ts'), ...options, root];
    const {status, stdout} = spawnSync(process.execPath, command, {encoding: 'utf8'});
    // The catalogue must be read here, because `finally` removes the whole tree before the caller
    // gets the result.
    return {status, output: stdout.trim().split('\n'), catalogue: JSON.parse(readFileSync(cataloguePath, 'utf8'))};
  } finally {
    rmSync(root, {recursive: true});
  }
}

test('names each place whose text is not that of the catalogue', () => {
  const {status, output} = check([
    "intl.formatMessage({id: 'post.pin', defaultMessage: 'Pin' + ` it`});",
    'intl.formatMessage({id, defaultMessage});',
    "defineMessages({pin: {id: 'post.pin', defaultMessage: 'Pin It'}});",
    "<FormattedText id='post.save' defaultMessage={'Save'} />;",
    "getLocalizedMessage(locale, 'post.pin', 'Pin');",
    "intl.formatMessage({id: `post.${kind}`, defaultMessage: 'Pin it'});",
  ]);
  // Entries 1 and 2 are missing on purpose: the joined strings of the first make "Pin it", as in
  // the catalogue, and the second only passes on values it was given.
  expect(output).toEqual([
    'src/view.tsx:3 post.pin reads "Pin It", but "Pin it" in the catalogue',
    'src/view.tsx:4 post.save is not in the catalogue (--add writes it there)',
    'src/view.tsx:5 post.pin reads "Pin", but "Pin it" in the catalogue',
    'src/view.tsx:6 id and defaultMessage must both be written out',
  ]);
  expect(status).toBe(1);
});

test('--add writes a missing text at its place', () => {
  const {status, catalogue} = check(["<FormattedText id='post_list.end' defaultMessage='The end' />;"], '--add');
  // Compared as a list of entries because toEqual ignores the order of an object's keys. By code
  // units "." would come before "_", so this also holds the catalogue to the order of the
  // collator.
  expect(Object.entries(catalogue)).toEqual([
    ['post_list.end', 'The end'],
    ['post.pin', 'Pin it'],
  ]);
  expect(status).toBe(0);
});
