import type {LogLevel} from '@/utils/log';

import {driver} from './driver';

export type LogFileOptions = {maximumFileSize: number; maximumNumberOfFiles: number};

export interface LogFile {
  /** Called once the files are open. Until then lines wait in memory. */
  configure(options: LogFileOptions): void;
  /** Only `utils/log` writes here: `start_up.ts` fills its slot with this. */
  write: (level: LogLevel, line: string) => void;
  /** The files, the newest first, with all lines so far. */
  paths(): Promise<string[]>;
}

export const logFile: LogFile = driver;
