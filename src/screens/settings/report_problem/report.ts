import {defineMessages, type IntlShape} from 'react-intl';
import type {ObservedValueOf} from 'rxjs';

import {DEFAULT_REPORT_A_PROBLEM_EMAIL, LocalConfig} from '@/constants/local_config';
import type {observeReportAProblemMetadata} from '@/database/queries/config';
import {alertErrorWithFallback} from '@/managers/alerts';
import {documents} from '@/platform/documents';
import {logFile} from '@/platform/logs';
import type {ClientConfig} from '@/types/config';
import {getIntlShape} from '@/utils/intl';
import {logWarning} from '@/utils/log';
import {tryOpenURL} from '@/utils/url/open';

type ReportMetadata = ObservedValueOf<ReturnType<typeof observeReportAProblemMetadata>>;

const labels = defineMessages({
  currentUserId: {id: 'report_a_problem.metadata.currentUserId', defaultMessage: 'Current User ID'},
  currentTeamId: {id: 'report_a_problem.metadata.currentTeamId', defaultMessage: 'Current Team ID'},
  serverVersion: {id: 'report_a_problem.metadata.serverVersion', defaultMessage: 'Server Version'},
  appVersion: {id: 'report_a_problem.metadata.appVersion', defaultMessage: 'App Version'},
  appPlatform: {id: 'report_a_problem.metadata.appPlatform', defaultMessage: 'App Platform'},
  deviceModel: {id: 'report_a_problem.metadata.deviceModel', defaultMessage: 'Device Model'},
});

const failures = defineMessages({
  mail: {
    id: 'screen.report_problem.no_mail_app',
    defaultMessage: 'No mail app could be opened. The address to write to is {address}.',
  },
  other: {id: 'screen.report_problem.not_handed_over', defaultMessage: 'No other app could take the report.'},
});

const FIELDS = ['currentUserId', 'currentTeamId', 'serverVersion', 'appVersion', 'appPlatform', 'deviceModel'] as const;

/** Without `intl` the lines are in English, for those who read the report. */
export function metadataLines(metadata: ReportMetadata, intl?: IntlShape): string[] {
  return FIELDS.map(
    (field) => `${intl?.formatMessage(labels[field]) ?? labels[field].defaultMessage}: ${metadata[field]}`,
  );
}

/** Sends the report in the way that the server asks for: as a mail, on a web page, or through any app. */
export async function sendReport(config: ClientConfig, metadata: ReportMetadata, withLogs: boolean): Promise<void> {
  const {ReportAProblemType: type, ReportAProblemLink: link} = config;
  const compose = () => composeMail(metadata, config.SiteName, withLogs);
  const address = type === 'email' ? config.ReportAProblemMail : DEFAULT_REPORT_A_PROBLEM_EMAIL;
  const isMail = type === 'email' || type === 'default';
  try {
    if (isMail) {
      await documents.email({...(await compose()), to: address});
    } else if (link || type === 'link') {
      tryOpenURL(link || LocalConfig.ReportAProblemURL);
    } else {
      await documents.shareMail(await compose());
    }
  } catch (error) {
    logWarning('Handing over a report failed', error);
    alertErrorWithFallback(getIntlShape(), undefined, isMail ? failures.mail : failures.other, {address});
  }
}

async function composeMail(metadata: ReportMetadata, siteName: string | undefined, withLogs: boolean) {
  return {
    subject: `Problem with ${siteName || 'Tavrinelle'} mobile app`,
    body: [
      'Please share a description of the problem with reproduction steps:',
      '',
      '',
      'You may also attach the mobile logs and any relevant screen captures.',
      '',
      'App metadata',
      ...metadataLines(metadata),
    ].join('\n'),
    files: withLogs ? await logFile.paths() : [],
  };
}
