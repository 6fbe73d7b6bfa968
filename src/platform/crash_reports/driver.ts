import type * as Sentry from '@sentry/react-native';

import type {CrashReports} from '.';

let service: typeof Sentry | undefined;

export const driver: CrashReports = {
  init(options) {
    service = require('@sentry/react-native');
    service?.init(options);
  },
  captureException: (error, hint) => service?.captureException(error, hint),
  addBreadcrumb: (crumb) => service?.addBreadcrumb(crumb),
  setContext: (name, data) => service?.setContext(name, {...data}),
};
