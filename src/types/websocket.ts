export type WebSocketMessage<Data = Record<string, unknown>> = {
  event: string;
  data: Data;
  broadcast: WebSocketBroadcast;
  seq: number;
};

/** Whom the event was sent to. The ids that do not apply are empty. */
type WebSocketBroadcast = {
  user_id: string;
  channel_id: string;
  team_id: string;
  omit_users?: Record<string, boolean> | null;
};
