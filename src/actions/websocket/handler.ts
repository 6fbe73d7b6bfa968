import {SECOND} from '@/constants/durations';
import {WebsocketEvents} from '@/constants/websocket';
import {orSynchronise, synchroniseSoon} from '@/managers/websocket/resync';
import {preciseNow} from '@/platform/time';
import type {WebSocketMessage} from '@/types/websocket';
import {emptyFunction} from '@/utils/functions';
import {logInfo} from '@/utils/log';
import {perServer} from '@/utils/per_server';
import {withTimeLimit} from '@/utils/promises';
import {ensureString, isRecord} from '@/utils/type_tests';

/** The type of a method, whose looser check lets each handler declare the data of its own event. */
export type EventHandler = {handle(serverUrl: string, event: WebSocketMessage): unknown}['handle'];

export type EventRow = readonly [event: string, handlers: readonly EventHandler[]];

/** The queue for events of threads, and for all others that name no channel. */
export const NO_CHANNEL = '';

/** A server sends fewer events after a short gap. Storing so many one by one takes some seconds. */
const LONGEST_PILE = 300;

/**
 * No request would bring back an ephemeral message, or tell that a post was revealed. A deletion is final, and keeps late
 * answers from undoing it.
 */
const NEVER_DROPPED = new Set<string>([
  WebsocketEvents.BOR_POST_BURNED,
  WebsocketEvents.BOR_POST_REVEALED,
  WebsocketEvents.EPHEMERAL_MESSAGE,
  WebsocketEvents.POST_DELETED,
]);

/** Then the next event may be handled. On a broken line, a request can be without an answer for a minute and longer. */
const LONGEST_TURN_MS = 15 * SECOND;

type Pile = {waiting: number; isGivenUp: boolean};

/** When the newest of the synchronisations began that have stored their answers. */
export const newestSync = perServer(() => ({beganAt: 0}));

const piles = perServer((): Pile => ({waiting: 0, isGivenUp: false}));
const lastTurns = perServer(() => new Map<string, Promise<unknown>>());
const lastEventTimes = perServer(() => new Map<string, number>());
const lastPreferenceEvents = perServer(() => ({at: 0}));
const settingEvents = perServer(() => ({recent: new Array<{at: number; repeat: () => unknown}>()}));

/**
 * Lets the handler wait for those of earlier events in the same channel. After a gap in the connection, many events
 * arrive at once: an edit could otherwise overtake its post. Other channels are not held up. Events that name no
 * channel, such as those of threads, keep their order among themselves.
 *
 * An event that a synchronisation has overtaken is dropped, since the answers tell also what came later. When more events
 * wait than can be stored in good time, they are dropped as well, and a synchronisation takes their place. It does the same
 * for an event whose channel could not be fetched.
 */
export function inChannelOrder(handle: EventHandler): EventHandler {
  return async (serverUrl, event) => {
    const channelIds = channelIdsOf(event);
    const arrivedAt = preciseNow();
    channelIds.forEach((id) => lastEventTimes.get(serverUrl).set(id, arrivedAt));
    const pile = piles.get(serverUrl);
    const isReplaced = () => (pile.isGivenUp || isOvertaken(serverUrl, arrivedAt)) && !NEVER_DROPPED.has(event.event);
    if (isReplaced()) {
      return;
    }
    pile.waiting += 1;
    if (pile.waiting > LONGEST_PILE && !pile.isGivenUp) {
      logInfo('More events have piled up than can be stored one by one: a synchronisation takes their place.');
      pile.isGivenUp = true;
      synchroniseSoon(serverUrl);
    }
    try {
      await orSynchronise(serverUrl, () =>
        inTurnOf(serverUrl, channelIds, () => (isReplaced() ? undefined : handle(serverUrl, event)), LONGEST_TURN_MS),
      );
    } finally {
      pile.waiting -= 1;
    }
  };
}

/** Whether what arrived or was asked for at that time is older than what a synchronisation has stored. */
export function isOvertaken(serverUrl: string, time: number): boolean {
  return time < newestSync.get(serverUrl).beganAt;
}

/** Called when a synchronisation begins. Later events may be newer than its answers, so they are handled again. */
export function resumeEvents(serverUrl: string): void {
  if (piles.get(serverUrl).isGivenUp) {
    piles.remove(serverUrl);
  }
}

/**
 * Runs after the handlers of these channels' events so far, and before those of later ones: what it stores may be older than
 * they are. With `longestMs` they wait no longer than that. Never await one inside another: both could wait for ever.
 */
export async function inTurnOf<T>(
  serverUrl: string,
  channelIds: string[],
  work: () => T,
  longestMs?: number,
): Promise<Awaited<T>> {
  const turns = lastTurns.get(serverUrl);
  const earlier = Promise.allSettled(channelIds.flatMap((id) => turns.get(id) ?? []));
  const result = earlier.then(work);
  const turn = longestMs ? earlier.then(() => withTimeLimit(result, longestMs)).catch(emptyFunction) : result;
  channelIds.forEach((id) => turns.set(id, turn));
  try {
    return await result;
  } finally {
    channelIds.filter((id) => turns.get(id) === turn).forEach((id) => turns.delete(id));
  }
}

/** The same for joining or leaving a channel here, which a synchronisation that runs meanwhile has to notice, too. */
export function changeInTurn<T>(serverUrl: string, channelId: string, work: () => Promise<T>): Promise<T> {
  return inTurnOf(serverUrl, [channelId], () =>
    work().finally(() => lastEventTimes.get(serverUrl).set(channelId, preciseNow())),
  );
}

/** Call this right before these channels are fetched: the answer contains what has happened in them so far. */
export function forgetEventsOf(serverUrl: string, channelIds: readonly string[]): void {
  channelIds.forEach((id) => lastEventTimes.get(serverUrl).delete(id));
}

/** This time and those below are by `preciseNow`. A wall clock that is set back would make old events new. */
export function channelsWithEventsSince(serverUrl: string, time: number): string[] {
  return [...lastEventTimes.get(serverUrl)].flatMap(([id, lastAt]) => (id !== NO_CHANNEL && lastAt >= time ? id : []));
}

/** For an event that holds all of what the user has set, such as a muted channel: see `repeatSettingsSince`. */
export function repeatable(handle: EventHandler): EventHandler {
  return (serverUrl, event) => {
    const {recent} = settingEvents.get(serverUrl);
    recent.push({at: preciseNow(), repeat: () => handle(serverUrl, event)});
    // The next synchronisation may be days away.
    recent.splice(0, recent.length - LONGEST_PILE);
    return handle(serverUrl, event);
  };
}

/** Call this after a synchronisation that began at that time: its older answer may have undone what was set since. */
export function repeatSettingsSince(serverUrl: string, time: number): Promise<void> {
  return inTurnOf(serverUrl, [NO_CHANNEL], async () => {
    // The others stay, for a synchronisation that began earlier and still waits.
    for (const {repeat} of settingEvents.get(serverUrl).recent.filter(({at}) => at >= time)) {
      await repeat();
    }
  });
}

export function notePreferenceEvent(serverUrl: string): void {
  lastPreferenceEvents.get(serverUrl).at = preciseNow();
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
