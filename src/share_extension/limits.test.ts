/*
 * Checks which single problem fileProblem reports for a set of files, by its English words, and
 * that files on the very limit pass.
 */
import {getIntlShape} from '@/utils/intl';

import {fileProblem} from './limits';

const LIMITS = {canUploadFiles: true, maxFileCount: 2, maxFileSize: 50 * 1024 * 1024, maxMessageLength: 4000};
const file = (fields: object) => ({value: '/cache/file', ...fields});
/**
 * Sits exactly on the size limit, which passes because the check asks for more than the maximum.
 */
const FITTING = file({size: LIMITS.maxFileSize, width: 7680, height: 4320});
const LARGE = file({size: LIMITS.maxFileSize + 1});
/**
 * 7681 x 4320 makes 33,181,920 pixels, 4,320 more than the fitting file has.
 */
const WIDE = file({width: 7681, height: 4320});

test.each([
  {files: [FITTING, file({width: 99_999_999})], problem: undefined},
  {files: [LARGE], problem: 'File must be less than 50 MB'},
  {files: [FITTING, LARGE], problem: 'Each file must be less than 50 MB'},
  {files: [WIDE], problem: 'Image exceeds maximum dimensions of 7680 x 4320 px'},
  {files: [LARGE, WIDE, FITTING], problem: 'You can only share 2 files on this server'},
  {files: [LARGE], limits: {canUploadFiles: false}, problem: 'File uploads are disabled for the selected server'},
  {files: [], limits: {canUploadFiles: false}, problem: undefined},
])('$files with $limits: $problem', ({files, limits, problem}) => {
  expect(fileProblem(getIntlShape('en'), files, {...LIMITS, ...limits})).toBe(problem);
});
