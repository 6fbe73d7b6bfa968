import {View} from 'react-native';

import {useNow} from '@/components/dates/use_now';
import {FormattedText} from '@/components/formatted_text';
import type {ApprovalStage} from '@/constants/agent';
import {MINUTE} from '@/constants/durations';
import type {ScreenName} from '@/constants/screens';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import type {PostModel} from '@/database/models/post';
import {useServerUrl} from '@/database/server_context';
import {showSnackBar} from '@/managers/snack_bar';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {Annotation} from '@/types/agent';
import {propsOf} from '@/utils/post';

import {regenerateResponse, stopGeneration} from '../answer_actions';
import {type AgentRound, isBusy, type StreamingState} from '../streaming';
import {AnswerText} from './answer_text';
import {CitationsList} from './citations_list';
import {ControlsBar} from './controls_bar';
import {StreamingIndicator} from './motion';
import {ReasoningDisplay} from './reasoning_display';
import {ToolApprovalSet} from './tool_approval_set';

type ShownRound = AgentRound & {stage: ApprovalStage; showArguments: boolean; showResults: boolean};

export type AnswerProps = {
  post: PostModel;
  currentUserId: string;
  location: ScreenName;
  /** The post stands in the direct channel with the agent. */
  isDM: boolean;
};

type Props = AnswerProps & {
  /** While `stream` says that the agent writes, the last round is what it is writing. */
  rounds: readonly ShownRound[];
  annotations: readonly Annotation[];
  stream?: StreamingState;
  /** This user asked the agent. */
  isRequester: boolean;
  hasFailedToLoad?: boolean;
  /** Called once the server has stopped the agent. If it refuses, the answer goes on. */
  onStopped: () => void;
  beforeRegenerate?: () => void;
};

const LONGEST_PAUSE = 10 * MINUTE;

/** An agent's answer: its reasoning, text, tools and annotations, with buttons to stop or repeat it. */
export function AnswerView({post, location, isDM, rounds, annotations, stream, isRequester, ...props}: Props) {
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const hasContent = rounds.some(({text, reasoning, toolCalls}) => text || reasoning || toolCalls.length > 0);
  const isNew = useNow((now) => isNewAndEmpty(post, now));
  const isAwaited = !stream && !hasContent && isNew;
  const canStop = isRequester && (isBusy(stream) || isAwaited);
  const canRegenerate =
    isRequester && isDM && !isBusy(stream) && hasContent && String(propsOf(post).no_regen) !== 'true';

  async function stop() {
    const result = await stopGeneration(serverUrl, post.id);
    if ('error' in result) {
      showSnackBar({barType: SNACK_BAR_TYPE.AGENT_STOP_ERROR});
    } else {
      props.onStopped();
    }
  }

  async function regenerate() {
    props.beforeRegenerate?.();
    const result = await regenerateResponse(serverUrl, post.id);
    if ('error' in result) {
      showSnackBar({barType: SNACK_BAR_TYPE.AGENT_REGENERATE_ERROR});
    }
  }

  return (
    <View style={styles.answer} testID={`agents.answer.${post.id}`}>
      {props.hasFailedToLoad && (
        <FormattedText
          id='agents.conversation.load_error'
          defaultMessage='Failed to load conversation data'
          style={styles.note}
        />
      )}
      {rounds.map((round, index) => (
        // By index, so that a stored round replaces the streamed one without being mounted anew.
        <View key={index} style={index > 0 && styles.laterRound}>
          <Round
            {...round}
            post={post}
            location={location}
            canApprove={isRequester}
            stream={index === rounds.length - 1 ? stream : undefined}
          />
        </View>
      ))}
      {(stream?.precontent || isAwaited) && (
        <View style={styles.beginning}>
          <FormattedText id='agents.generating' defaultMessage='Generating response...' style={styles.note} />
          <StreamingIndicator />
        </View>
      )}
      {annotations.length > 0 && <CitationsList annotations={annotations} />}
      {(canStop || canRegenerate) && (
        <ControlsBar onStop={canStop ? stop : undefined} onRegenerate={canRegenerate ? regenerate : undefined} />
      )}
    </View>
  );
}

type RoundProps = ShownRound &
  Pick<AnswerProps, 'post' | 'location'> & {
    canApprove: boolean;
    /** Set for the round that the agent is writing. */
    stream?: StreamingState;
  };

/** What the agent thought and said, and the tools that it asked for then. */
function Round({post, location, stream, reasoning, text, toolCalls, ...approval}: RoundProps) {
  const isWriting = Boolean(stream?.generating && !stream.precontent);
  return (
    <>
      {reasoning !== '' && <ReasoningDisplay summary={reasoning} isLoading={Boolean(stream?.isReasoningLoading)} />}
      {(text !== '' || isWriting) && <AnswerText post={post} text={text} location={location} isGrowing={isWriting} />}
      {toolCalls.length > 0 && <ToolApprovalSet postId={post.id} toolCalls={toolCalls} {...approval} />}
    </>
  );
}

/**
 * Whether the agent may still be thinking. Until an answer ends nothing of it is stored, and no event comes while the
 * agent thinks. The time limit is for agents that have died.
 */
function isNewAndEmpty({message, createAt, updateAt}: PostModel, now: number): boolean {
  return message === '' && updateAt <= createAt && now - createAt < LONGEST_PAUSE;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  answer: {width: '100%'},
  laterRound: {marginTop: 8},
  beginning: {flexDirection: 'row', alignItems: 'center'},
  note: {...typography('Body', 200), fontStyle: 'italic', color: dimmedColor(theme)},
}));
