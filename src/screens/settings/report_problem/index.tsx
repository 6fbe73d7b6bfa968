import {defineMessages, useIntl} from 'react-intl';
import {Text} from 'react-native';

import {saveOwnPreference} from '@/actions/remote/preference';
import {Button} from '@/components/button';
import {FormattedText} from '@/components/formatted_text';
import {MenuDivider} from '@/components/menu/menu_divider';
import {OptionItem} from '@/components/option_item';
import {SettingContainer} from '@/components/settings/container';
import {Preferences} from '@/constants/preference';
import {useObserved, useObservedAll} from '@/database/hooks';
import {observeConfig, observeConfigBooleanValue, observeReportAProblemMetadata} from '@/database/queries/config';
import {observePreferenceAsBool} from '@/database/queries/preference';
import {useServer} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useGivenState} from '@/utils/hooks/use_given_state';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {CopyInfoButton} from '../copy_info_button';
import {AppLogs} from './app_logs';
import {metadataLines, sendReport} from './report';

const {ADVANCED_SETTINGS} = Preferences.CATEGORIES;

const messages = defineMessages({
  details: {id: 'screen.report_problem.details.title', defaultMessage: 'Troubleshooting details'},
  withLogs: {
    id: 'screen.report_problem.details.description',
    defaultMessage:
      'When reporting a problem, share the metadata and app logs given below to help troubleshoot your problem faster',
  },
  withoutLogs: {
    id: 'screen.report_problem.details.description_without_logs',
    defaultMessage: 'When reporting a problem, share the metadata given below to help troubleshoot your problem faster',
  },
  metadata: {id: 'screen.report_problem.metadata.title', defaultMessage: 'METADATA:'},
  copy: {id: 'report_a_problem.metadata.copy', defaultMessage: 'Copy'},
  attach: {id: 'screen.report_problem.enable_log_attachments', defaultMessage: 'Enable app log attachments'},
  attachHelp: {
    id: 'screen.report_problem.enable_log_attachments.description',
    defaultMessage: 'Show an option to attach app logs in the file attachment menu',
  },
  logs: {id: 'screen.report_problem.logs.title', defaultMessage: 'APP LOGS:'},
  report: {id: 'screen.report_problem.button', defaultMessage: 'Report a problem'},
});

export function ReportProblem() {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const facts = useObservedAll(
    () => ({
      config: observeConfig(database),
      metadata: observeReportAProblemMetadata(database),
      allowsLogs: observeConfigBooleanValue(database, 'AllowDownloadLogs', true),
    }),
    [database],
  );
  const send = usePreventDoubleTap(() => facts && sendReport(facts.config, facts.metadata, facts.allowsLogs));
  if (!facts) {
    return null;
  }

  const {config, metadata, allowsLogs} = facts;
  const reportButton = config.ReportAProblemType !== 'hidden' && (
    <Button
      size='lg'
      text={intl.formatMessage(messages.report)}
      iconName='open-in-new'
      isIconOnTheRight
      onPress={send}
    />
  );
  return (
    <SettingContainer footer={reportButton} testID='report_problem'>
      <FormattedText {...messages.details} role='heading' aria-level={2} style={styles.title} />
      <FormattedText {...(allowsLogs ? messages.withLogs : messages.withoutLogs)} style={styles.text} />
      <MenuDivider marginTop={16} />
      <FormattedText {...messages.metadata} role='heading' aria-level={2} style={styles.section} />
      {metadataLines(metadata, intl).map((line) => (
        <Text key={line} style={styles.text}>
          {line}
        </Text>
      ))}
      <CopyInfoButton label={intl.formatMessage(messages.copy)} info={metadataLines(metadata).join('\n')} />
      {allowsLogs && (
        <>
          <MenuDivider marginTop={16} marginBottom={0} />
          <AttachLogsSwitch />
          <MenuDivider marginTop={0} />
          <FormattedText {...messages.logs} role='heading' aria-level={2} style={styles.section} />
          <AppLogs />
        </>
      )}
    </SettingContainer>
  );
}

function AttachLogsSwitch() {
  const {formatMessage} = useIntl();
  const {serverUrl, database} = useServer();
  const stored = useObserved(
    () => observePreferenceAsBool(database, ADVANCED_SETTINGS, Preferences.ATTACH_APP_LOGS),
    [database],
  );
  const [isOn, setIsOn] = useGivenState(stored);

  async function save(wanted: boolean) {
    setIsOn(wanted);
    const preference = {category: ADVANCED_SETTINGS, name: Preferences.ATTACH_APP_LOGS, value: String(wanted)};
    if ('error' in (await tellingFailure(saveOwnPreference(serverUrl, preference)))) {
      setIsOn(!wanted);
    }
  }

  return (
    <OptionItem
      type='toggle'
      label={formatMessage(messages.attach)}
      description={formatMessage(messages.attachHelp)}
      selected={isOn}
      action={save}
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  title: {...typography('Heading', 300, 'SemiBold'), marginTop: 12, marginBottom: 8, color: theme.centerChannelColor},
  section: {
    ...typography('Body', 75, 'SemiBold'),
    marginVertical: 8,
    color: dimmedColor(theme),
  },
  text: {...typography('Body', 100), color: theme.centerChannelColor},
}));
