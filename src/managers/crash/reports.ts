import {ClientError} from '@/client/rest/error';
import {LocalConfig} from '@/constants/local_config';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getConfig} from '@/database/queries/config';
import {getCurrentUser} from '@/database/queries/user';
import {crashReports} from '@/platform/crash_reports';
import {appInfo} from '@/platform/runtime';
import {isBetaApp} from '@/utils/device';
import {getFullErrorMessage} from '@/utils/errors';
import {logError, logWarning} from '@/utils/log';
import {isStringArray} from '@/utils/type_tests';
import {cleanUrlForLogging} from '@/utils/url/logging';

const BREADCRUMB_UNCAUGHT_APP_ERROR = 'uncaught-app-error';
const BREADCRUMB_UNCAUGHT_NON_ERROR = 'uncaught-non-error';
const FATAL = {captureContext: {level: 'fatal'}, mechanism: {type: 'onerror', handled: false}};

export function initializeSentry(): void {
  if (!LocalConfig.SentryEnabled) {
    return;
  }
  if (!LocalConfig.SentryDsnAndroid) {
    logWarning('Sentry is enabled, but not configured on this platform');
    return;
  }
  const {severityLevelFilter, ...options} = LocalConfig.SentryOptions;
  const sentLevels = isStringArray(severityLevelFilter) ? severityLevelFilter : [];
  crashReports.init({
    dsn: LocalConfig.SentryDsnAndroid,
    sendDefaultPii: false,
    environment: appInfo.updateChannel || 'production',
    tracesSampleRate: isBetaApp ? 1 : 0.2,
    sampleRate: 1,
    attachStacktrace: isBetaApp,
    ...options,
    enableCaptureFailedRequests: false,
    beforeSend: (event: {level?: string}) => (isBetaApp || sentLevels.includes(event.level ?? '') ? event : null),
  });
}

/** A failed request is not reported as a crash. It only becomes a note in the next report. */
export function captureScriptException(error: unknown, isFatal: boolean): void {
  if (!LocalConfig.SentryEnabled) {
    return;
  }
  if (!error) {
    logWarning('A crash report was asked for without an error');
  } else if (error instanceof ClientError) {
    captureClientErrorAsBreadcrumb(error, isFatal);
  } else {
    crashReports.captureException(error, isFatal ? FATAL : undefined);
  }
}

/**
 * Adds facts about this server to later reports, and the id, language and roles of its user. Their name and e-mail
 * address are never sent.
 */
export async function addSentryContext(serverUrl: string): Promise<void> {
  if (!LocalConfig.SentryEnabled) {
    return;
  }
  try {
    const {database} = getServerDatabaseAndOperator(serverUrl);
    const user = await getCurrentUser(database);
    crashReports.setContext('User-Information', {
      userID: user?.id ?? 'currentUserId',
      email: '',
      username: '',
      locale: user?.locale ?? 'en',
      roles: user?.roles ?? 'multi-server-test-role',
    });
    const {BuildDate, BuildEnterpriseReady, BuildHash, BuildHashEnterprise, BuildNumber} = await getConfig(database);
    crashReports.setContext('App-Build Information', {serverBuildHash: BuildHash, serverBuildNumber: BuildNumber});
    crashReports.setContext('Server-Information', {
      config: {BuildDate, BuildEnterpriseReady, BuildHash, BuildHashEnterprise, BuildNumber},
      currentChannel: {},
      currentTeam: {},
    });
  } catch (error) {
    logError(`addSentryContext for serverUrl ${serverUrl}`, error);
  }
}

function captureClientErrorAsBreadcrumb(error: ClientError, isFatal: boolean) {
  const {server_error_id, status_code} = error;
  const path = error.url.replace(/^https?:\/\/[^/]+/, '');
  try {
    crashReports.addBreadcrumb({
      category: server_error_id ? BREADCRUMB_UNCAUGHT_APP_ERROR : BREADCRUMB_UNCAUGHT_NON_ERROR,
      level: 'warning',
      message: getFullErrorMessage(error),
      data: {
        isFatal: String(isFatal),
        ...(server_error_id ? {server_error_id} : {}),
        ...(status_code ? {status_code} : {}),
        ...(path ? {url: cleanUrlForLogging('', path)} : {}),
      },
    });
  } catch (failure) {
    logWarning('Failed to capture breadcrumb of non-error', failure);
  }
}
