import {HOUR} from '@/constants/durations';
import {CERTIFICATE_ERRORS} from '@/constants/network';
import {showAlert} from '@/platform/alerts';
import {events} from '@/platform/events';
import {type CertificateError, INVALID_CERTIFICATE} from '@/platform/http';
import {startTimer} from '@/platform/time';
import {getIntlShape} from '@/utils/intl';
import {logDebug} from '@/utils/log';
import {perServer} from '@/utils/per_server';
import {getUrlDomain} from '@/utils/url/parse';

const IMPORT_FAILURES = [-103, -104, -105, -108];
const CLIENT_CERTIFICATE_MISSING = -200;
const INVALID_PINNING = -298;

const PINNING_QUIET_TIME = 23 * HOUR;

const alerts = perServer(() => ({isOpen: false}));
let isPinningQuiet = false;

export function clientErrorEventHandler(error: CertificateError): void {
  if (IMPORT_FAILURES.includes(error.errorCode)) {
    events.emit(CERTIFICATE_ERRORS.CLIENT_CERTIFICATE_IMPORT_ERROR, error.serverUrl);
  } else if (error.errorCode === CLIENT_CERTIFICATE_MISSING) {
    events.emit(CERTIFICATE_ERRORS.CLIENT_CERTIFICATE_MISSING, error.serverUrl);
  } else if (error.errorCode === INVALID_CERTIFICATE) {
    alertInvalidCertificate(error);
  } else if (error.errorCode === INVALID_PINNING && !isPinningQuiet) {
    alertInvalidPinning(error);
  }
}

function alertInvalidCertificate({serverUrl, errorDescription}: CertificateError) {
  logDebug('Invalid SSL certificate:', errorDescription);

  // The app sends many requests when it starts. Without this check the user would have to close an alert for each.
  const alert = alerts.get(serverUrl);
  if (alert.isOpen) {
    return;
  }
  alert.isOpen = true;
  const intl = getIntlShape();
  showAlert(
    intl.formatMessage({id: 'server.invalid.certificate.title', defaultMessage: 'Invalid SSL certificate'}),
    intl.formatMessage(
      {
        id: 'server.invalid.certificate.description',
        defaultMessage:
          'The certificate for this server is invalid. You might be connecting to a server that is pretending to be “{hostname}” which could put your confidential information at risk.',
      },
      {hostname: getUrlDomain(serverUrl)},
    ),
    [
      {
        text: intl.formatMessage({id: 'mobile.server_upgrade.button', defaultMessage: 'OK'}),
        onPress: () => (alert.isOpen = false),
      },
    ],
  );
}

function alertInvalidPinning({errorDescription}: CertificateError) {
  logDebug('Invalid SSL Pinning:', errorDescription);
  isPinningQuiet = true;
  const intl = getIntlShape();
  showAlert(
    intl.formatMessage({id: 'server.invalid.pinning.title', defaultMessage: 'Invalid pinned SSL certificate'}),
    errorDescription,
    [
      {
        text: intl.formatMessage({id: 'server_upgrade.dismiss', defaultMessage: 'Dismiss'}),
        onPress: () => startTimer(PINNING_QUIET_TIME, () => (isPinningQuiet = false)),
      },
    ],
  );
}
