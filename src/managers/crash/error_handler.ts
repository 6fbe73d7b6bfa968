import {restartApp} from '@/managers/launch/restart';
import {showAlert} from '@/platform/alerts';
import {setGlobalErrorHandler} from '@/platform/runtime';
import {getIntlShape} from '@/utils/intl';
import {logError} from '@/utils/log';

import {captureScriptException, initializeSentry} from './reports';

export function initializeErrorHandling(): void {
  initializeSentry();
  setGlobalErrorHandler(errorHandler);
}

export function errorHandler(error: unknown, isFatal: boolean): void {
  logError(error, isFatal);
  captureScriptException(error, isFatal);
  if (isFatal && error instanceof Error) {
    offerRelaunch(error);
  }
}

function offerRelaunch({message, stack}: Error) {
  const intl = getIntlShape();
  const description = intl.formatMessage({
    id: 'mobile.error_handler.description',
    defaultMessage:
      'Tap relaunch to open the app again. After restart, you can report the problem from the settings menu.',
  });
  showAlert(
    intl.formatMessage({id: 'mobile.error_handler.title', defaultMessage: 'Unexpected error occurred'}),
    [description, message, stack].join('\n\n'),
    [
      {
        text: intl.formatMessage({id: 'mobile.error_handler.button', defaultMessage: 'Relaunch'}),
        onPress: () => restartApp('Fatal error recovery'),
      },
    ],
  );
}
