import {PostTypes} from './post';

/** The types of an agent's posts. */
export const AGENT_POST_TYPES = {
  LLMBOT: PostTypes.CUSTOM_LLMBOT,
  LLM_POSTBACK: PostTypes.CUSTOM_LLM_POSTBACK,
  AGENT_MENTION_REMINDER: 'custom_agent_mention_reminder',
} as const;

/** What an agent's post update event tells besides the text so far. */
export const CONTROL_SIGNALS = {
  START: 'start',
  END: 'end',
  CANCEL: 'cancel',
  CONTINUE: 'continue',
  REASONING_SUMMARY: 'reasoning_summary',
  REASONING_SUMMARY_DONE: 'reasoning_summary_done',
  TOOL_CALL: 'tool_call',
  ANNOTATIONS: 'annotations',
} as const;

export const ToolCallStatus = {
  /** Waits for the approval of the user who asked the agent. */
  Pending: 0,
  Accepted: 1,
  Rejected: 2,
  Error: 3,
  Success: 4,
  AutoApproved: 5,
} as const;

/** What the user who asked the agent is to decide: whether tools may run, or whether their results may be shared. */
export const ToolApprovalStage = {Call: 'call', Result: 'result', Done: 'done'} as const;

export type ApprovalStage = (typeof ToolApprovalStage)[keyof typeof ToolApprovalStage];

/** The kind of analysis that sums up a channel. */
export const AGENT_ANALYSIS_SUMMARY = 'summarize_channel';

/** The least height of what can be pressed in an agent's answer. */
export const TOUCH_TARGET_SIZE = 44;
