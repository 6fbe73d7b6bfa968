import {files} from '@/platform/files';
import type {LogLevel} from '@/utils/log';

import type {LogFile} from '.';

let lines: {level: LogLevel; line: string}[] = [];

export const driver: LogFile = {
  // Memory has no limits to keep.
  configure() {},
  write: (level, line) => lines.push({level, line}),
  async paths() {
    if (lines.length === 0) {
      return [];
    }
    const path = `${files.documentDir}/tavrinelle.log`;
    await files.writeText(path, control.lines().join('\n'));
    return [path];
  },
};

export const control = {
  lines: (level?: LogLevel) => lines.filter((entry) => !level || entry.level === level).map((entry) => entry.line),
  reset() {
    lines = [];
  },
};
