import type {ReactNode} from 'react';
import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';
import {ScrollView, Text, View} from 'react-native';

import {inviteeKey, type InviteOutcome} from '@/actions/remote/invite';
import {Button, type ButtonProps} from '@/components/button';
import {AlertSvgComponent} from '@/components/illustrations/alert';
import {ErrorSvgComponent, FAILURE_COLOR, SUCCESS_COLOR, SuccessSvgComponent} from '@/components/illustrations/outcome';
import {UserItem} from '@/components/user/user_item';
import {VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {TextItem} from './text_item';

type ReportType = 'not_sent' | 'sent';

const messages = defineMessages({
  failedHelp: {
    id: 'invite.send_error',
    defaultMessage:
      'Something went wrong while trying to send invitations. Please check your network connection and try again.',
  },
  done: {id: 'invite.summary.done', defaultMessage: 'Done'},
  back: {id: 'invite.summary.back', defaultMessage: 'Go back'},
  retry: {id: 'invite.summary.try_again', defaultMessage: 'Try again'},
});

const headlines: Record<'allSent' | 'noneSent' | 'someSent', MessageDescriptor> = defineMessages({
  allSent: {
    id: 'invite.summary.sent',
    defaultMessage: 'Your {sentCount, plural, one {invitation has} other {invitations have}} been sent',
  },
  someSent: {
    id: 'invite.summary.some_not_sent',
    defaultMessage: '{notSentCount, plural, one {An invitation was} other {Some invitations were}} not sent',
  },
  noneSent: {
    id: 'invite.summary.not_sent',
    defaultMessage: '{notSentCount, plural, one {Invitation wasn’t} other {Invitations weren’t}} sent',
  },
});

const reportTitles: Record<ReportType, MessageDescriptor> = defineMessages({
  sent: {
    id: 'invite.summary.report.sent',
    defaultMessage: '{count} successful {count, plural, one {invitation} other {invitations}}',
  },
  not_sent: {
    id: 'invite.summary.report.notSent',
    defaultMessage: '{count} {count, plural, one {invitation} other {invitations}} not sent',
  },
});

const REPORT_MARKS = {
  sent: {icon: 'check-circle', color: SUCCESS_COLOR},
  not_sent: {icon: 'close-circle', color: FAILURE_COLOR},
} as const;

export function Summary({outcomes, onClose}: {outcomes: InviteOutcome[]; onClose: () => void}) {
  const {formatMessage} = useIntl();
  const sent = outcomes.filter(({isSent}) => isSent);
  const notSent = outcomes.filter(({isSent}) => !isSent);
  const {drawing, message} = headlineOf(sent.length, notSent.length);
  return (
    <Frame
      drawing={drawing}
      headline={formatMessage(message, {sentCount: sent.length, notSentCount: notSent.length})}
      buttons={[{text: formatMessage(messages.done), onPress: onClose, testID: 'invite.summary_button.done'}]}
    >
      {notSent.length > 0 && <SummaryReport type='not_sent' outcomes={notSent} />}
      {sent.length > 0 && <SummaryReport type='sent' outcomes={sent} />}
    </Frame>
  );
}

export function SendFailure({count, onBack, onRetry}: {count: number; onBack: () => void; onRetry: () => void}) {
  const {formatMessage} = useIntl();
  const styles = getStyles(useTheme());
  return (
    <Frame
      drawing={<ErrorSvgComponent />}
      headline={formatMessage(
        {
          id: 'invite.summary.error',
          defaultMessage:
            '{invitationsCount, plural, one {Invitation} other {Invitations}} could not be sent successfully',
        },
        {invitationsCount: count},
      )}
      buttons={[
        {
          text: formatMessage(messages.back),
          iconName: 'chevron-left',
          emphasis: 'tertiary',
          onPress: onBack,
          testID: 'invite.summary_button.back',
        },
        {
          text: formatMessage(messages.retry),
          iconName: 'refresh',
          onPress: onRetry,
          testID: 'invite.summary_button.retry',
        },
      ]}
    >
      <Text style={styles.help}>{formatMessage(messages.failedHelp)}</Text>
    </Frame>
  );
}

function headlineOf(sentCount: number, notSentCount: number) {
  if (notSentCount === 0) {
    return {drawing: <SuccessSvgComponent />, message: headlines.allSent};
  }
  return sentCount === 0
    ? {drawing: <ErrorSvgComponent />, message: headlines.noneSent}
    : {drawing: <AlertSvgComponent />, message: headlines.someSent};
}

type FrameProps = {drawing: ReactNode; headline: string; buttons: ButtonProps[]; children: ReactNode};

function Frame({drawing, headline, buttons, children}: FrameProps) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.fill} testID='invite.screen.summary'>
      <ScrollView contentContainerStyle={styles.column} testID='invite.summary'>
        <View style={styles.drawing}>{drawing}</View>
        <Text role='heading' style={styles.headline}>
          {headline}
        </Text>
        {children}
      </ScrollView>
      <View style={styles.footer}>
        {buttons.map((button) => (
          <View key={button.testID} style={styles.fill}>
            <Button size='lg' {...button} />
          </View>
        ))}
      </View>
    </View>
  );
}

function SummaryReport({type, outcomes}: {type: ReportType; outcomes: InviteOutcome[]}) {
  const {formatMessage} = useIntl();
  const styles = getStyles(useTheme());
  const {icon, color} = REPORT_MARKS[type];
  const testID = `invite.summary_report.${type}`;
  return (
    <View style={styles.report} testID={testID}>
      <View style={styles.reportHead}>
        <VimbraIcon name={icon} size={24} color={color} />
        <Text style={styles.reportTitle}>{formatMessage(reportTitles[type], {count: outcomes.length})}</Text>
      </View>
      {outcomes.map(({invitee, reason}) => (
        <View key={inviteeKey(invitee)}>
          {typeof invitee === 'string' ? (
            <TextItem icon='email-outline' text={invitee} testID={`${testID}.text_item`} />
          ) : (
            <UserItem user={invitee} testID={`${testID}.user_item`} />
          )}
          <Text style={styles.reason}>{reason}</Text>
        </View>
      ))}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => {
  const borderColor = changeOpacity(theme.centerChannelColor, 0.16);
  const dimmed = dimmedColor(theme);
  return {
    fill: {flex: 1},
    column: {
      flexGrow: 1,
      justifyContent: 'center',
      alignSelf: 'center',
      width: '100%',
      maxWidth: 480,
      gap: 16,
      padding: 20,
    },
    drawing: {alignItems: 'center'},
    headline: {...typography('Heading', 700, 'SemiBold'), textAlign: 'center', color: theme.centerChannelColor},
    help: {...typography('Body', 200), textAlign: 'center', color: dimmed},
    footer: {flexDirection: 'row', gap: 8, padding: 20, borderTopWidth: 1, borderColor},
    report: {gap: 8, padding: 16, borderWidth: 1, borderRadius: 4, borderColor},
    reportHead: {flexDirection: 'row', alignItems: 'center', gap: 12},
    reportTitle: {...typography('Heading', 300, 'SemiBold'), flex: 1, color: theme.centerChannelColor},
    reason: {...typography('Body', 75), paddingLeft: 36, color: dimmed},
  };
});
