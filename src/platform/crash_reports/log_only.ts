import {logError, logInfo} from '@/utils/log';

import type {CrashReports} from '.';

export const driver: CrashReports = {
  init: () => logInfo('There is no crash service here: reports go to the log'),
  captureException: (error) => logError('Crash report:', error),
  // These two tell the service what led to a crash. The log has its own earlier lines for that.
  addBreadcrumb() {},
  setContext() {},
};
