/*
 * Turns command-line arguments into checked settings, or throws an Error whose sentence can be
 * shown as it is. The arguments are first parsed into strings and flags; port, page source and
 * addresses are then checked in turn, and the first failure ends the work.
 */
import {existsSync} from 'node:fs';
import {join, resolve} from 'node:path';
import {parseArgs} from 'node:util';

import type {PageSource} from './http/page';

export type Settings = {port: number; page?: PageSource; serverUrl?: string; lively: boolean; secureFiles: boolean};

const DEFAULT_PORT = '8800';
const USAGE = 'Use --port NUMBER, --page FOLDER or --metro URL, --server URL, --quiet, and --secure-files.';

/** Throws one sentence that says what is wrong and what to do. */
export function readSettings(args: string[]): Settings {
  const {port = DEFAULT_PORT, page, metro, server, quiet, 'secure-files': secureFiles = false} = parse(args);
  // The digits are checked first because Number also takes "", "1e3" and "0x50"; "70000" passes
  // the pattern but fails the range.
  if (!/^\d+$/.test(port) || Number(port) > 65535) {
    throw new Error(`"${port}" is not a port: give a number up to 65535, such as --port ${DEFAULT_PORT}.`);
  }
  return {
    port: Number(port),
    page: readPage(page, metro),
    serverUrl: server === undefined ? undefined : readAddress('--server', server, 'https://chat.example.com'),
    lively: !quiet,
    secureFiles,
  };
}

function parse(args: string[]) {
  const text = {type: 'string'} as const;
  const flag = {type: 'boolean'} as const;
  try {
    // Parsing is strict by default: an unknown option, a missing value or a stray word throws
    // here.
    return parseArgs({
      args,
      options: {port: text, page: text, metro: text, server: text, quiet: flag, 'secure-files': flag},
    }).values;
  } catch {
    throw new Error(`"${args.join(' ')}" is not understood. ${USAGE}`);
  }
}

function readPage(folder?: string, metroUrl?: string): PageSource | undefined {
  if (folder === undefined) {
    return metroUrl === undefined ? undefined : {metroUrl: readAddress('--metro', metroUrl, 'http://localhost:8081')};
  }
  if (metroUrl !== undefined) {
    throw new Error('The page has one source: give --page or --metro, not both.');
  }
  if (!existsSync(join(folder, 'index.html'))) {
    throw new Error(
      `"${folder}" holds no index.html: name the folder of a browser build, or let "npm run app" make one.`,
    );
  }
  // Made absolute, so that a later change of the working directory cannot move it.
  return {folder: resolve(folder)};
}

function readAddress(option: string, address: string, example: string): string {
  // canParse alone would accept "localhost:8081", reading "localhost:" as the scheme.
  if (!/^https?:\/\//.test(address) || !URL.canParse(address)) {
    throw new Error(`"${address}" is not a web address: give a whole one, such as ${option} ${example}.`);
  }
  return address;
}
