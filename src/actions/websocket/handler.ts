import type {WebSocketMessage} from '@/types/websocket';
import {perServer} from '@/utils/per_server';
import {ensureString, isRecord} from '@/utils/type_tests';

/** Written as a method, so that each handler may name the fields that the data of its own event has. */
export type EventHandler = {handle(serverUrl: string, event: WebSocketMessage): unknown}['handle'];

export type EventRow = readonly [event: string, handlers: readonly EventHandler[]];

/** The turn of the events of threads, and of all others that name no channel. */
export const NO_CHANNEL = '';

const lastTurns = perServer(() => new Map<string, Promise<unknown>>());
const lastEventTimes = perServer(() => new Map<string, number>());
const lastPreferenceEvents = perServer(() => ({at: 0}));

/**
 * Lets the handler wait for those of earlier events in the same channel. After a gap events come all at once: an edit
 * would overtake its post, and "viewed" the messages that were viewed. Other channels are not held up.
 * Events that name no channel, as those of threads, keep their order among themselves.
 */
export function inChannelOrder(handle: EventHandler): EventHandler {
  return async (serverUrl, event) => {
    const channelIds = channelIdsOf(event);
    channelIds.forEach((id) => lastEventTimes.get(serverUrl).set(id, Date.now()));
    await inTurnOf(serverUrl, channelIds, () => handle(serverUrl, event));
  };
}

/** Runs after the handlers of these channels' events so far, and before those of later ones. */
export async function inTurnOf(serverUrl: string, channelIds: string[], work: () => unknown): Promise<void> {
  const turns = lastTurns.get(serverUrl);
  const earlier = channelIds.flatMap((id) => turns.get(id) ?? []);
  const turn = Promise.allSettled(earlier).then(work);
  channelIds.forEach((id) => turns.set(id, turn));
  try {
    await turn;
  } finally {
    channelIds.filter((id) => turns.get(id) === turn).forEach((id) => turns.delete(id));
  }
}

export function channelsWithEventsSince(serverUrl: string, time: number): string[] {
  return [...lastEventTimes.get(serverUrl)].flatMap(([id, lastAt]) => (id !== NO_CHANNEL && lastAt >= time ? id : []));
}

export function notePreferenceEvent(serverUrl: string): void {
  lastPreferenceEvents.get(serverUrl).at = Date.now();
}

export function havePreferencesChangedSince(serverUrl: string, time: number): boolean {
  return lastPreferenceEvents.get(serverUrl).at >= time;
}

/** An event that is sent to one user names its channel in the data, one sent to the channel's members does not. */
export function channelIdOf({data, broadcast}: WebSocketMessage): string {
  return ensureString(data.channel_id) || broadcast.channel_id;
}

function channelIdsOf(event: WebSocketMessage): string[] {
  if (isRecord(event.data.channel_times)) {
    return Object.keys(event.data.channel_times);
  }
  return event.data.thread_id ? [NO_CHANNEL, channelIdOf(event)] : [channelIdOf(event)];
}
