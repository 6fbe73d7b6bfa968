import type {WebSocketMessage} from '@/types/websocket';
import {ensureString, isRecord} from '@/utils/type_tests';

/** The server's answer to one of the client's own frames. */
export type Reply = {seq_reply: unknown; error?: unknown; data: Record<string, unknown>};

/** Adds the fields that a frame lacks. Returns nothing for a frame that is neither a reply nor an event. */
export function readFrame(frame: unknown): Reply | WebSocketMessage | undefined {
  if (!isRecord(frame)) {
    return undefined;
  }
  const data = isRecord(frame.data) ? frame.data : {};
  if (frame.seq_reply) {
    return {...frame, seq_reply: frame.seq_reply, data};
  }
  if (typeof frame.seq !== 'number') {
    return undefined;
  }
  const audience = isRecord(frame.broadcast) ? frame.broadcast : {};
  const broadcast = {
    ...audience,
    user_id: ensureString(audience.user_id),
    channel_id: ensureString(audience.channel_id),
    team_id: ensureString(audience.team_id),
  };
  return {event: ensureString(frame.event), data, broadcast, seq: frame.seq};
}
