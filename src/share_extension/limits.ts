/*
 * Gathers from a server's database what it takes, and checks shared files against that. The checks
 * are plain functions of the files and one set of limits, so they must run again when
 * observeLimits emits another. One words a single problem for the whole share, the other judges
 * one file. Both use the same tests for size and pixels, but only the first looks at permission
 * and count.
 */
import {defineMessages, type IntlShape} from 'react-intl';
import {combineLatest, type Observable} from 'rxjs';

import {DEFAULT_SERVER_MAX_FILE_SIZE, MAX_MESSAGE_LENGTH_FALLBACK} from '@/constants/draft';
import {MAX_RESOLUTION} from '@/constants/images';
import {observeConfigIntValue, observeMaxFileCount} from '@/database/queries/config';
import {observeCanUploadFiles} from '@/database/queries/features';
import type {Database} from '@/database/records/database';
import type {SharedItem} from '@/platform/share_entry';
import {getFormattedFileSize} from '@/utils/file/size';

const messages = defineMessages({
  disabled: {
    id: 'share_extension.upload_disabled',
    defaultMessage: 'File uploads are disabled for the selected server',
  },
  resolution: {
    id: 'share_extension.max_resolution',
    defaultMessage: 'Image exceeds maximum dimensions of 7680 x 4320 px',
  },
});

/** What a server takes. */
export type Limits = {canUploadFiles: boolean; maxFileCount: number; maxFileSize: number; maxMessageLength: number};

export function observeLimits(database: Database): Observable<Limits> {
  // Emits first when all four sources have a value, then at each change of one, so a set of limits
  // is never half filled.
  return combineLatest({
    canUploadFiles: observeCanUploadFiles(database),
    maxFileCount: observeMaxFileCount(database),
    maxFileSize: observeConfigIntValue(database, 'MaxFileSize', DEFAULT_SERVER_MAX_FILE_SIZE),
    maxMessageLength: observeConfigIntValue(database, 'MaxPostSize', MAX_MESSAGE_LENGTH_FALLBACK),
  });
}

/** Why the server would refuse the files, or nothing. */
export function fileProblem(intl: IntlShape, files: readonly SharedItem[], limits: Limits): string | undefined {
  // The order decides which message is shown when several apply: permission, count, size, pixels.
  // A share without files passes here even where uploads are disabled.
  if (files.length > 0 && !limits.canUploadFiles) {
    return intl.formatMessage(messages.disabled);
  }
  if (files.length > limits.maxFileCount) {
    return intl.formatMessage(
      {
        id: 'share_extension.count_limit',
        defaultMessage: 'You can only share {count, number} {count, plural, one {file} other {files}} on this server',
      },
      {count: limits.maxFileCount},
    );
  }
  if (files.some((file) => isTooLarge(file, limits))) {
    const size = getFormattedFileSize(limits.maxFileSize);
    // The wording depends on how many files are shared, not on how many are too large.
    return files.length > 1
      ? intl.formatMessage(
          {id: 'share_extension.file_limit.multiple', defaultMessage: 'Each file must be less than {size}'},
          {size},
        )
      : intl.formatMessage(
          {id: 'share_extension.file_limit.single', defaultMessage: 'File must be less than {size}'},
          {size},
        );
  }
  return files.some(hasTooManyPixels) ? intl.formatMessage(messages.resolution) : undefined;
}

export function isRefused(file: SharedItem, limits: Limits): boolean {
  return isTooLarge(file, limits) || hasTooManyPixels(file);
}

/**
 * A missing size counts as 0 and passes.
 */
function isTooLarge({size = 0}: SharedItem, {maxFileSize}: Limits) {
  return size > maxFileSize;
}

/**
 * Compares the area and not the sides, so 4320 x 7680 fares like 7680 x 4320. If a side is
 * missing, the product is 0 and the file passes.
 */
function hasTooManyPixels({width = 0, height = 0}: SharedItem) {
  return width * height > MAX_RESOLUTION;
}
