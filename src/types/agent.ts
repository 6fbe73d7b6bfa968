/** An agent that can rewrite a message. */
export type Agent = {id: string; username: string; displayName: string; service_type: string; is_default?: boolean};

/** An agent as the plugin lists it. The id is that of its user. */
export type RawAiBot = {
  id: string;
  displayName: string;
  username: string;
  lastIconUpdate: number;
  dmChannelId: string;
  channelAccessLevel: number;
  channelIds: string[] | null;
  userAccessLevel: number;
  userIds: string[] | null;
  teamIds: string[] | null;
};

export type AiBotsAnswer = {bots?: RawAiBot[] | null; searchEnabled?: boolean; allowUnsafeLinks?: boolean};

export type RawAiThread = {
  id: string;
  root_post_id?: string | null;
  bot_id?: string;
  message?: string | null;
  title?: string | null;
  channel_id?: string | null;
  reply_count?: number | null;
  update_at?: number | null;
};

export type ToolCall = {
  id: string;
  name: string;
  /** Any JSON value. */
  arguments?: unknown;
  result?: string;
  /** A `ToolCallStatus`. */
  status: number;
};

/** A source that an answer names. */
export type Annotation = {url: string; title: string};

/** What an agent's post update event carries. Lists travel as JSON texts. */
export type AgentPostUpdate = {
  post_id?: string;
  /** One of `CONTROL_SIGNALS`. */
  control?: string;
  /** The whole text of the current round so far. */
  next?: string;
  reasoning?: string;
  tool_call?: string;
  annotations?: string;
};

/** `since` and `until` are ISO 8601 texts. */
export type ChannelAnalysisOptions = {
  since?: string;
  until?: string;
  days?: number;
  prompt?: string;
  unreads_only?: boolean;
};

/** The post that will carry the analysis. */
export type ChannelAnalysisAnswer = {postid?: string; channelid?: string};

type Citation = {start_index: number; end_index: number; url?: string; title?: string};

export type ContentBlock =
  | {type: 'text'; text?: string; citations?: Citation[] | null}
  | {type: 'thinking'; text?: string; signature?: string}
  | {type: 'tool_use'; id: string; name: string; input?: Record<string, unknown>; status?: string}
  | {type: 'tool_result'; tool_use_id: string; content?: string}
  | {type: 'annotations' | 'file' | 'image'};

export type RawConversationTurn = {
  id: string;

  /** Turns are ordered by this, not by their place in the list. */
  sequence: number;
  role: string;
  post_id?: string | null;
  content?: ContentBlock[] | null;
  approval_state?: string;
};

export type RawConversation = {user_id: string; turns?: RawConversationTurn[] | null};

export type RewriteRequest = {
  message: string;
  /** What to do with the message, such as "shorten". */
  action: string;
  customPrompt?: string;
  agentId?: string;
};
