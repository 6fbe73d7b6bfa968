import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {Button} from '@/components/button';
import {FormattedText} from '@/components/formatted_text';
import {Markdown} from '@/components/markdown';
import {Loading} from '@/components/states/loading';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {type ApprovalStage, ToolApprovalStage, ToolCallStatus} from '@/constants/agent';
import {Screens} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {changeOpacity, dimmedColor, readableWith} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {ToolCall} from '@/types/agent';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {safeParseJSON} from '@/utils/json';

import {FoldingHeader} from './folding_header';
import {FadingIn, TurningChevron} from './motion';

type Props = {
  tool: ToolCall;
  stage: ApprovalStage;
  isOpen: boolean;
  /** Given where the card can be opened and closed. */
  onToggle?: () => void;
  /** Given while this tool waits for a decision: true lets it run, or shares its result. */
  onDecide?: (isAccepted: boolean) => void;
  isProcessing: boolean;
  showArguments: boolean;
  showResults: boolean;
  warnsOfSharing: boolean;
};

const messages = defineMessages({
  approve: {id: 'agents.tool_call.approve', defaultMessage: 'Accept'},
  reject: {id: 'agents.tool_call.reject', defaultMessage: 'Reject'},
  share: {id: 'agents.tool_call.share', defaultMessage: 'Share'},
  keepPrivate: {id: 'agents.tool_call.keep_private', defaultMessage: 'Keep private'},
});

/** One tool that an agent has called, or would like to call. */
export function ToolCard({tool, stage, isOpen, onToggle, onDecide, isProcessing, ...shows}: Props) {
  const styles = getStyles(useTheme());
  const testID = `agents.tool_card.${tool.id}`;
  const isAutoApproved = tool.status === ToolCallStatus.AutoApproved;
  return (
    <View style={styles.card} testID={testID}>
      <FoldingHeader isOpen={isOpen} onToggle={onToggle} testID={`${testID}.header`}>
        {onToggle && <TurningChevron isOpen={isOpen} />}
        <StatusMark status={tool.status} />
        <Text numberOfLines={1} style={styles.name} testID={`${testID}.name`}>
          {displayNameOf(tool.name)}
        </Text>
        {isAutoApproved && (
          <View style={styles.row} testID={`${testID}.auto_approved_badge`}>
            <VimbraIcon name='check-circle' size={12} style={styles.good} />
            <FormattedText
              id='agents.tool_call.auto_approved_badge'
              defaultMessage='Auto-approved'
              style={[styles.small, styles.good]}
            />
          </View>
        )}
      </FoldingHeader>
      {isOpen && <Details tool={tool} stage={stage} testID={testID} {...shows} />}
      {isProcessing && (
        <View style={styles.row} testID={`${testID}.status.processing`}>
          <Loading size='small' />
          <FormattedText id='agents.tool_call.processing' defaultMessage='Processing...' style={styles.small} />
        </View>
      )}
      {onDecide && !isProcessing && <Decision stage={stage} onDecide={onDecide} testID={testID} />}
    </View>
  );
}

function StatusMark({status}: {status: number}) {
  const theme = useTheme();
  if (status === ToolCallStatus.Pending || status === ToolCallStatus.Accepted) {
    return <Loading size={12} />;
  }
  const [name, color] = markOf(theme, status);
  return <VimbraIcon name={name} size={12} color={color} />;
}

function markOf(theme: Theme, status: number): [IconName, string] {
  if (status === ToolCallStatus.Rejected) {
    return ['close-circle-outline', theme.dndIndicator];
  }
  return hasFailed(status) ? ['alert-circle-outline', theme.errorTextColor] : ['check-circle', theme.onlineIndicator];
}

type DetailsProps = Pick<Props, 'tool' | 'stage' | 'showArguments' | 'showResults' | 'warnsOfSharing'> & {
  testID: string;
};

function Details({tool, stage, showArguments, showResults, warnsOfSharing, testID}: DetailsProps) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const [icon, color] = markOf(theme, tool.status);
  const hasResultToShow = isDone(tool.status) && showResults && Boolean(tool.result);
  return (
    <FadingIn duration={200}>
      <View style={styles.details}>
        {showArguments && (
          <View testID={`${testID}.arguments`}>
            <Markdown
              value={fenced(JSON.stringify(tool.arguments ?? {}, null, 2), 'json')}
              location={Screens.CHANNEL}
              baseTextStyle={styles.text}
            />
          </View>
        )}
        {hasResultToShow && (
          <>
            <View style={styles.row}>
              <VimbraIcon name={icon} size={12} color={color} />
              <FormattedText id='agents.tool_call.response' defaultMessage='Response' style={styles.small} />
            </View>
            <View testID={`${testID}.result`}>
              <Markdown value={resultBlock(tool.result ?? '')} location={Screens.CHANNEL} baseTextStyle={styles.text} />
            </View>
            {stage === ToolApprovalStage.Result && warnsOfSharing && <SharingWarning testID={`${testID}.warning`} />}
          </>
        )}
        {tool.status === ToolCallStatus.Rejected && (
          <View style={styles.row} testID={`${testID}.status.rejected`}>
            <VimbraIcon name={icon} size={12} color={color} />
            <FormattedText id='agents.tool_call.status.rejected' defaultMessage='Rejected' style={styles.small} />
          </View>
        )}
      </View>
    </FadingIn>
  );
}

function SharingWarning({testID}: {testID: string}) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.warning} testID={testID}>
      <VimbraIcon name='information-outline' size={14} style={styles.bad} />
      <View style={styles.warningTexts}>
        <FormattedText
          id='agents.tool_call.review_tool_response'
          defaultMessage='Review tool response'
          style={styles.warningTitle}
        />
        <FormattedText
          id='agents.tool_call.approval_warning'
          defaultMessage='Approving lets Agents use this response in their next message. That message will be visible to everyone in the channel — only approve results you are comfortable sharing.'
          style={styles.small}
        />
      </View>
    </View>
  );
}

function Decision({stage, onDecide, testID}: Required<Pick<Props, 'stage' | 'onDecide'>> & {testID: string}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const accept = usePreventDoubleTap(() => onDecide(true));
  const refuse = usePreventDoubleTap(() => onDecide(false));
  const isSharing = stage === ToolApprovalStage.Result;
  return (
    <View style={styles.buttons}>
      <Button
        size='s'
        emphasis={isSharing ? 'primary' : 'tertiary'}
        iconName={isSharing ? 'globe' : undefined}
        text={intl.formatMessage(isSharing ? messages.share : messages.approve)}
        onPress={accept}
        hitSlop={{top: 4, bottom: 4}}
        testID={`${testID}.${isSharing ? 'share' : 'approve'}`}
      />
      <Button
        size='s'
        emphasis='tertiary'
        iconName={isSharing ? 'lock-outline' : undefined}
        text={intl.formatMessage(isSharing ? messages.keepPrivate : messages.reject)}
        onPress={refuse}
        hitSlop={{top: 4, bottom: 4}}
        testID={`${testID}.${isSharing ? 'keep_private' : 'reject'}`}
      />
    </View>
  );
}

function hasFailed(status: number): boolean {
  return status === ToolCallStatus.Error;
}

/** Whether the tool has run, and so may have given something. */
export function isDone(status: number): boolean {
  return status === ToolCallStatus.Success || status === ToolCallStatus.AutoApproved || hasFailed(status);
}

/** "Search messages" of "search_messages", with each word in capitals. */
function displayNameOf(name: string): string {
  return name.replaceAll('_', ' ').replace(/\b[a-z]/g, (letter) => letter.toUpperCase());
}

/** The fence is longer than any row of backticks in the code, so that no tool's output can end its block. */
function fenced(code: string, language = ''): string {
  const longest = Math.max(2, ...[...code.matchAll(/`+/g)].map(([run]) => run.length));
  const fence = '`'.repeat(longest + 1);
  return `${fence}${language}\n${code}\n${fence}`;
}

function resultBlock(result: string): string {
  const value = safeParseJSON(result);
  return fenced(result, typeof value === 'object' && value !== null ? 'json' : '');
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  card: {gap: 4, paddingBottom: 4},
  name: {...typography('Body', 100), flexShrink: 1, color: changeOpacity(theme.centerChannelColor, 0.8)},
  row: {flexDirection: 'row', alignItems: 'center', gap: 6},
  small: {...typography('Body', 75), color: dimmedColor(theme)},
  text: {...typography('Body', 100), lineHeight: undefined, color: theme.centerChannelColor},
  good: {color: readableWith(theme.centerChannelBg, theme.onlineIndicator)},
  bad: {color: theme.dndIndicator},
  details: {gap: 8, paddingLeft: 24, paddingBottom: 4},
  warning: {
    flexDirection: 'row',
    gap: 8,
    padding: 12,
    borderLeftWidth: 3,
    borderLeftColor: theme.dndIndicator,
    backgroundColor: changeOpacity(theme.dndIndicator, 0.08),
  },
  warningTexts: {flex: 1, gap: 4},
  warningTitle: {...typography('Body', 75, 'SemiBold'), color: theme.centerChannelColor},
  buttons: {flexDirection: 'row', gap: 8, paddingLeft: 24, paddingVertical: 4},
}));
