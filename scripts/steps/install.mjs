import {existsSync, readFileSync} from 'node:fs';
import {join} from 'node:path';

import {capture, mustRun, ROOT} from './run.mjs';

/** Installs the packages of the lock file, unless they are there already. */
export async function ensurePackages() {
  if (isInstalled()) {
    return;
  }
  await mustRun('Installing packages (about a minute)', 'npm', ['ci', '--ignore-scripts', '--no-audit', '--no-fund'], {
    advice: 'The packages could not be installed: check that this machine reaches its npm registry, then try again.',
  });
}

let nodeSqlite;

/**
 * Builds the native addon with the tests' SQLite. Installing the packages leaves it out, since the app does not need
 * it. Left to itself, its install script would first download a program that no lock file vouches for.
 */
export function ensureNodeSqlite() {
  return (nodeSqlite ??= buildNodeSqlite());
}

async function buildNodeSqlite() {
  const {ok} = await capture('node', ['scripts/steps/probe_sqlite.mjs']);
  if (!ok) {
    await mustRun('Building SQLite for Node (up to two minutes)', 'npm', ['rebuild', 'better-sqlite3'], {
      env: {JOBS: 'max', npm_config_build_from_source: 'true'},
      advice: 'SQLite for Node could not be built: install python3, make and a C++ compiler, then try again.',
    });
  }
}

function isInstalled() {
  const installed = packagesIn('node_modules/.package-lock.json');
  return Object.entries(packagesIn('package-lock.json')).every(
    ([path, {version, optional}]) => path === '' || optional || installed[path]?.version === version,
  );
}

function packagesIn(lockFile) {
  const path = join(ROOT, lockFile);
  return existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')).packages : {};
}
