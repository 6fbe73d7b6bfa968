/*
 * Lists an answer's tool calls as cards and collects the user's yes or no for those that wait in
 * the current stage. A decision, from one card or from the bar for all, goes through `decide`,
 * which stores it and submits once no waiting tool is left open. The same flow serves both stages:
 * first whether the calls may run, then whether their results may be shared. What is shown follows
 * from the props, the decisions and the cards that the user has toggled.
 */
import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {Button} from '@/components/button';
import {FormattedText} from '@/components/formatted_text';
import {Loading} from '@/components/states/loading';
import {type ApprovalStage, ToolApprovalStage, ToolCallStatus} from '@/constants/agent';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {useServerUrl} from '@/database/server_context';
import {showSnackBar} from '@/managers/snack_bar';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {ToolCall} from '@/types/agent';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {submitToolApproval, submitToolResult} from '../answer_actions';
import {isDone, ToolCard} from './tool_card';

type Props = {
  postId: string;
  toolCalls: readonly ToolCall[];
  stage: ApprovalStage;
  /** Whether this user asked the agent, and so decides. Others cannot open the cards either. */
  canApprove: boolean;
  showArguments: boolean;
  showResults: boolean;
};

/** By the id of the tool call, in the order in which the user decided. */
type Decisions = ReadonlyMap<string, boolean>;

/**
 * One shared empty map, never changed in place: each update builds a new `Map`.
 */
const UNDECIDED: Decisions = new Map();

const messages = defineMessages({
  acceptAll: {id: 'agents.tool_call.accept_all', defaultMessage: 'Accept all'},
  rejectAll: {id: 'agents.tool_call.reject_all', defaultMessage: 'Reject all'},
});

const TEST_ID = 'agents.tool_approval_set';

/** The tools of an answer. The user decides about each; the server is told once all are decided. */
export function ToolApprovalSet({postId, toolCalls, stage, canApprove, showArguments, showResults}: Props) {
  const serverUrl = useServerUrl();
  // Decisions are stored with their stage. When the stage moves from call to result, the old ones
  // no longer match and count as none, though the tool ids are the same.
  const [made, setMade] = useState({stage, decisions: UNDECIDED});
  // Holds only the cards that the user has pressed; the others follow `opensByItself`.
  const [toggled, setToggled] = useState<ReadonlyMap<string, boolean>>(UNDECIDED);
  const decisions = made.stage === stage ? made.decisions : UNDECIDED;
  // Empty for a user who may not approve, which removes the buttons on the cards and the bar
  // beneath them.
  const waiting = canApprove ? toolCalls.filter((tool) => isWaiting(tool, stage)) : [];
  const undecided = waiting.filter(({id}) => !decisions.has(id));

  // Takes the decisions as an argument, because `decisions` in this closure is still the state
  // before the last press. After a success they stay in place, so the buttons do not return while
  // the tools still look as if they were waiting.
  const [submit, isSubmitting] = useOneAtATime(async (all: Decisions) => {
    // Only accepted ids are sent; a rejection shows by absence. With A accepted and B rejected the
    // list is [A], and with both rejected it is empty.
    const accepted = waiting.map(({id}) => id).filter((id) => all.get(id));
    const isSharing = stage === ToolApprovalStage.Result;
    const result = await (isSharing ? submitToolResult : submitToolApproval)(serverUrl, postId, accepted);
    if ('error' in result) {
      // Shows the buttons again for another try.
      setMade({stage, decisions: UNDECIDED});
      showSnackBar({barType: SNACK_BAR_TYPE[isSharing ? 'AGENT_TOOL_RESULT_ERROR' : 'AGENT_TOOL_APPROVAL_ERROR']});
    }
  });

  // Handles one id from a card or several from the bar. With A, B and C waiting, deciding A and
  // then B only stores them; C completes the set and submits all three.
  function decide(ids: readonly string[], isAccepted: boolean) {
    // A press during a submission would change decisions that are already on their way.
    if (isSubmitting) {
      return;
    }
    // Later entries win, so a new decision about the same id replaces the earlier one.
    const all = new Map([...decisions, ...ids.map((id) => [id, isAccepted] as const)]);
    setMade({stage, decisions: all});
    if (waiting.every(({id}) => all.has(id))) {
      submit(all);
    }
  }

  return (
    <View testID={TEST_ID}>
      {toolCalls.map((tool) => {
        // The user's own choice comes first, even when it is `false`: `??` falls through only for
        // a card that was never toggled.
        const isOpen = toggled.get(tool.id) ?? opensByItself(tool, stage);
        return (
          <ToolCard
            key={tool.id}
            tool={tool}
            stage={stage}
            isOpen={isOpen}
            onToggle={canApprove ? () => setToggled(new Map(toggled).set(tool.id, !isOpen)) : undefined}
            onDecide={undecided.includes(tool) ? (isAccepted) => decide([tool.id], isAccepted) : undefined}
            isProcessing={isSubmitting && waiting.includes(tool)}
            showArguments={showArguments}
            showResults={showResults}
            warnsOfSharing={canApprove}
          />
        );
      })}
      {waiting.length > 1 && !isSubmitting && undecided.length > 0 && (
        <DecideAll
          count={undecided.length}
          onDecide={(isAccepted) => {
            // Passes every waiting id and not just the undecided ones, so this choice also
            // replaces decisions made on single cards.
            decide(
              waiting.map(({id}) => id),
              isAccepted,
            );
          }}
        />
      )}
      {waiting.length > 1 && isSubmitting && <Submitting />}
    </View>
  );
}

/**
 * What waits depends on the stage: a call before it has run, a result once the tool is done. The
 * switch covers each stage and has no default.
 */
function isWaiting({status}: ToolCall, stage: ApprovalStage): boolean {
  switch (stage) {
    case ToolApprovalStage.Call:
      return status === ToolCallStatus.Pending;
    case ToolApprovalStage.Result:
      return isDone(status);
    case ToolApprovalStage.Done:
      return false;
  }
}

/**
 * Opens the cards that need a decision. The exception matters only in the result stage, since in
 * the call stage a waiting tool is pending and cannot be auto-approved.
 */
function opensByItself(tool: ToolCall, stage: ApprovalStage): boolean {
  return isWaiting(tool, stage) && tool.status !== ToolCallStatus.AutoApproved;
}

/**
 * `count` is the number still undecided: with three waiting and one decided, the text speaks of
 * two.
 */
function DecideAll({count, onDecide}: {count: number; onDecide: (isAccepted: boolean) => void}) {
  const theme = useTheme();
  const intl = useIntl();
  const styles = getStyles(theme);
  const button = {theme, size: 's', emphasis: 'link'} as const;
  return (
    <View style={styles.bar}>
      <FormattedText
        id='agents.tool_call.pending_decisions'
        defaultMessage='{count, plural, =0 {All tools decided} one {# tool needs a decision} other {# tools need decisions}}'
        values={{count}}
        style={styles.text}
        testID={`${TEST_ID}.pending_decisions`}
      />
      <View style={styles.choices}>
        <Button
          {...button}
          text={intl.formatMessage(messages.acceptAll)}
          onPress={() => onDecide(true)}
          testID={`${TEST_ID}.accept_all`}
        />
        <Button
          {...button}
          text={intl.formatMessage(messages.rejectAll)}
          onPress={() => onDecide(false)}
          testID={`${TEST_ID}.reject_all`}
        />
      </View>
    </View>
  );
}

/**
 * Takes the place of the bar with the buttons during a submission. It is used for two or more
 * waiting tools; a single one shows its progress on its card.
 */
function Submitting() {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.bar} testID={`${TEST_ID}.submitting`}>
      <Loading size='small' />
      <FormattedText id='agents.tool_call.submitting' defaultMessage='Submitting...' style={styles.text} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  bar: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 24, paddingVertical: 4},
  // The buttons have padding: this moves the first one's text to the edge.
  choices: {flexDirection: 'row', flexWrap: 'wrap', marginStart: -16},
  text: {...typography('Body', 75), color: dimmedColor(theme)},
}));
