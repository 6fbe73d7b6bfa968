import {driver} from './driver';

export interface CrashReports {
  init(options: Record<string, unknown>): void;
  captureException(error: unknown, hint?: object): void;
  addBreadcrumb(crumb: object): void;
  setContext(name: string, data: object): void;
}

/** The crash service is loaded by `init`; before that, nothing leaves the device. */
export const crashReports: CrashReports = driver;
