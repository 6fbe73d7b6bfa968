import {appState} from '@/platform/app_state';
import {files} from '@/platform/files';

import type {LogFile, LogFileOptions} from '.';

const FLUSH_MS = 1000;

const folder = () => `${files.documentDir}/logs`;
const pathOf = (age: number) => `${folder()}/tavrinelle-${age}.log`;

/** Lines are gathered and appended together. A full file makes room for a new one, and the oldest goes. */
export function createRollingLog(): LogFile {
  let options: LogFileOptions | undefined;
  let waiting = '';
  let timer: ReturnType<typeof setTimeout> | undefined;
  let written = Promise.resolve();

  function flush() {
    clearTimeout(timer);
    timer = undefined;
    const [text, limits] = [waiting, options];
    if (text && limits) {
      waiting = '';
      // Logging this failure would only cause the next.
      written = written
        .then(() => append(text, limits))
        .catch((error) => console.warn('Writing the log failed', error));
    }
    return written;
  }

  return {
    configure(given) {
      options = given;
      appState.onChange(flush);
    },
    write(level, line) {
      if (__DEV__ || level === 'warning' || level === 'error') {
        console[level === 'warning' ? 'warn' : level](line);
      }
      waiting += `${new Date().toISOString()} ${level.toUpperCase()} ${line}\n`;
      timer ??= setTimeout(flush, FLUSH_MS);
    },
    async paths() {
      await flush();
      return Array.from({length: options?.maximumNumberOfFiles ?? 0}, (_, age) => pathOf(age)).filter((path) =>
        files.exists(path),
      );
    },
  };
}

async function append(text: string, {maximumFileSize, maximumNumberOfFiles}: LogFileOptions) {
  files.makeDir(folder());
  if (files.info(pathOf(0)).size + new TextEncoder().encode(text).length > maximumFileSize) {
    ageFiles(maximumNumberOfFiles);
  }
  await files.appendText(pathOf(0), text);
}

function ageFiles(count: number) {
  for (let age = count - 1; age >= 0; age--) {
    if (!files.exists(pathOf(age))) {
      continue;
    }
    if (age === count - 1) {
      files.remove(pathOf(age));
    } else {
      files.move(pathOf(age), pathOf(age + 1));
    }
  }
}
