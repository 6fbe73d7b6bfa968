import {readsFromCopies} from '@/actions/remote/copies';
import {ADMINISTRATION, inTurnOf, NO_CHANNEL, noteEvent} from '@/actions/turns';
import {isSynchronised, LONGEST_LAG_MS} from '@/actions/until_copied';
import {WebsocketEvents} from '@/constants/websocket';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getCurrentUserId} from '@/database/queries/system';
import {orSynchronise, synchroniseSoon} from '@/managers/websocket/resync';
import {preciseNow} from '@/platform/time';
import type {WebSocketMessage} from '@/types/websocket';
import {logInfo} from '@/utils/log';
import {perServer} from '@/utils/per_server';
import {ensureString, isRecord} from '@/utils/type_tests';

/** The type of a method, whose looser check lets each handler declare the data of its own event. */
export type EventHandler = {handle(serverUrl: string, event: WebSocketMessage, arrivedAt?: number): unknown}['handle'];

export type EventRow = readonly [event: string, handlers: readonly EventHandler[]];

/** A server sends fewer events after a short gap. Storing so many one by one takes some seconds. */
const LONGEST_PILE = 300;

/**
 * No request would bring back an ephemeral message, or tell that a post was revealed. A deletion is final, and keeps
 * late answers from undoing it.
 */
const NEVER_DROPPED = new Set<string>([
  WebsocketEvents.BOR_POST_BURNED,
  WebsocketEvents.BOR_POST_REVEALED,
  WebsocketEvents.EPHEMERAL_MESSAGE,
  WebsocketEvents.POST_DELETED,
]);

type Pile = {waiting: number; isGivenUp: boolean};

const piles = perServer((): Pile => ({waiting: 0, isGivenUp: false}));
const settingEvents = perServer(() => ({recent: new Array<{at: number; repeat: () => unknown}>()}));

/**
 * Lets the handler wait for those of earlier events in the same channel. After a gap in the connection, many events
 * arrive at once: an edit could otherwise overtake its post. Other channels are not held up. Events that name no
 * channel, such as those of threads, keep their order among themselves.
 *
 * An event that a synchronisation has overtaken is dropped, since the answers tell also what came later. When more
 * events wait than can be stored in good time, they are dropped as well, and a synchronisation takes their place. It
 * does the same for an event whose channel could not be fetched.
 */
export function inChannelOrder(handle: EventHandler): EventHandler {
  return async (serverUrl, event) => {
    const channelIds = channelIdsOf(event);
    const arrivedAt = preciseNow();
    noteEvent(serverUrl, channelIds);
    const pile = piles.get(serverUrl);
    const isReplaced = () =>
      (pile.isGivenUp || isSynchronised(serverUrl, arrivedAt)) && !NEVER_DROPPED.has(event.event);
    if (isReplaced()) {
      return;
    }
    pile.waiting += 1;
    if (pile.waiting > LONGEST_PILE && !pile.isGivenUp) {
      logInfo('More events have piled up than can be stored one by one: a synchronisation takes their place.');
      pile.isGivenUp = true;
      synchroniseSoon(serverUrl);
    }
    const run = () => (isReplaced() ? undefined : handle(serverUrl, event, arrivedAt));
    const channelId = event.data.thread_id ? channelIdOf(event) : '';
    try {
      await orSynchronise(serverUrl, () =>
        // The list of threads may be on its way for long. Messages in the thread's channel must not wait for it, too.
        // This is safe because no turn of a channel waits for one of `NO_CHANNEL`.
        channelId
          ? inTurnOf(serverUrl, [NO_CHANNEL], () => inTurnOf(serverUrl, [channelId], run))
          : inTurnOf(serverUrl, channelIds, run),
      );
    } finally {
      pile.waiting -= 1;
    }
  };
}

/**
 * Handles changes by an administrator one after another: whoever is removed from a team and added again must end up in
 * it. An event that a synchronisation has overtaken is dropped here, too. An event that crosses a synchronisation
 * causes another one. So events about other people, who may come and go all day, are ignored.
 */
export function inOrderOfAdministration(handle: EventHandler): EventHandler {
  return (serverUrl, event) => {
    const arrivedAt = preciseNow();
    return inTurnOf(serverUrl, [ADMINISTRATION], async () => {
      const myId = await getCurrentUserId(getServerDatabaseAndOperator(serverUrl).database);
      if (['', myId].includes(ensureString(event.data.user_id)) && !isSynchronised(serverUrl, arrivedAt)) {
        noteEvent(serverUrl, [ADMINISTRATION]);
        await orSynchronise(serverUrl, async () => handle(serverUrl, event));
      }
    });
  };
}

/** Called when a synchronisation begins. Later events may be newer than its answers, so they are handled again. */
export function resumeEvents(serverUrl: string): void {
  if (piles.get(serverUrl).isGivenUp) {
    piles.remove(serverUrl);
  }
}

/** For an event that holds all of what the user has set, such as a muted channel: see `repeatSettingsSince`. */
export function repeatable(handle: EventHandler): EventHandler {
  return (serverUrl, event, arrivedAt = preciseNow()) => {
    const {recent} = settingEvents.get(serverUrl);
    recent.push({at: arrivedAt, repeat: () => handle(serverUrl, event)});
    // Keeps only the latest events: the next synchronisation may be days away.
    recent.splice(0, recent.length - LONGEST_PILE);
    return handle(serverUrl, event);
  };
}

/**
 * Call this after a synchronisation that began at `time`: its older answer may have undone what was set since or, where
 * copies lag, right before. If a newer one has stored its answers, these tell also what was changed later, in a gap of
 * the events.
 */
export function repeatSettingsSince(serverUrl: string, time: number): Promise<void> {
  return inTurnOf(serverUrl, [NO_CHANNEL], async () => {
    const {recent} = settingEvents.get(serverUrl);
    const since = (await readsFromCopies(serverUrl)) ? time - LONGEST_LAG_MS : time;
    // All or none: what is set first must not be repeated without what was set after it.
    for (const {repeat} of recent.filter(({at}) => at >= since && !isSynchronised(serverUrl, at))) {
      await repeat();
    }
  });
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
