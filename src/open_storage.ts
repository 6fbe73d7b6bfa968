import {openFiles} from '@/platform/files';
import {logFile} from '@/platform/logs';
import {type Claim, claimApp, hasSecureContext, onClaimLost, reloadApp} from '@/platform/runtime';
import {loadSqlite, warmUpSqlite} from '@/platform/sqlite';
import type {Obstacle} from '@/screens/cannot_start';
import {logError} from '@/utils/log';

export type StorageOutcome = 'done' | Obstacle;

const LOG_FILES = {maximumFileSize: 1_048_576, maximumNumberOfFiles: 2};

let firstOpening: Promise<StorageOutcome> | undefined;

/** Opens the storage unless another tab has it. Later calls get the answer of the first. */
export function openStorage(): Promise<StorageOutcome> {
  return (firstOpening ??= open());
}

/** Waits for the other tab to be closed, until the signal ends that. */
export function openStorageOnceFree(signal: AbortSignal): Promise<StorageOutcome> {
  return open({signal});
}

export function takeOverStorage(): Promise<StorageOutcome> {
  return open({takeOver: true});
}

async function open(claim?: Claim): Promise<StorageOutcome> {
  if (!hasSecureContext()) {
    return 'insecure';
  }
  try {
    loadSqlite();
    if (!(await claimApp(claim))) {
      return 'openElsewhere';
    }
    // Only a reload surely ends this page's sockets, timers and databases. The new page then finds the app open
    // elsewhere.
    onClaimLost(() => reloadApp('Another tab has taken over'));
    warmUpSqlite();
    await openFiles();
    logFile.configure(LOG_FILES);
    return 'done';
  } catch (error) {
    logError('Opening the storage failed', error);
    return 'noStorage';
  }
}
