import {createSignal} from '@/platform/signal';

import type {BackgroundResult, NoticeLook, NoticeScope, Presentation, RawNotification} from './index';

export const signals = {
  opened: createSignal<[RawNotification, () => void]>('notification opened'),
  replied: createSignal<[RawNotification, string, () => void]>('reply to a notification'),
  registered: createSignal<[{deviceToken: string}]>('registered for notifications'),
  receivedBackground: createSignal<[RawNotification, (result: BackgroundResult) => void]>('background notification'),
  receivedForeground: createSignal<[RawNotification, (show: Presentation) => void]>('foreground notification'),
  registrationFailed: createSignal<[unknown]>('registration failed'),
  registrationDenied: createSignal('registration denied'),
};

export const subscriptions = {
  onOpened: signals.opened.on,
  onReplied: signals.replied.on,
  onRegistered: signals.registered.on,
  onReceivedBackground: signals.receivedBackground.on,
  onReceivedForeground: signals.receivedForeground.on,
  onRegistrationFailed: signals.registrationFailed.on,
  onRegistrationDenied: signals.registrationDenied.on,
};

let lastId = 0;

/**
 * An id that no notice has had, in this run of the app or before. Ids are stored, so that a later run can cancel a
 * notice. If they started from 1 again, it would cancel another one.
 */
export function nextNoticeId(): number {
  lastId = Math.max(lastId + 1, Date.now());
  return lastId;
}

/**
 * Whether the notice belongs to that scope. A push may name its server by id alone, or not at all. The ids of channels
 * and threads are unique enough without it.
 */
export function isInScope(
  {payload = {}, sentAt = 0}: RawNotification,
  {serverUrl, serverId, channelId, threadId, until = Infinity}: NoticeScope,
): boolean {
  const [named, own] = payload.server_url ? [payload.server_url, serverUrl] : [payload.server_id, serverId];
  if ((named && own && named !== own) || sentAt > until) {
    return false;
  }
  if (threadId) {
    return payload.root_id === threadId || payload.post_id === threadId;
  }
  if (channelId) {
    // With collapsed threads, reading a channel does not read the replies in it.
    const isReplyInThread = Boolean(payload.root_id) && String(payload.is_crt_enabled) === 'true';
    return payload.channel_id === channelId && !isReplyInThread;
  }
  return Boolean(payload.type);
}

/** Whether the notice names a server that is not among these. */
export function isOfOtherServer({payload = {}}: RawNotification, servers: readonly NoticeLook[]): boolean {
  const names = [payload.server_url, payload.server_id].filter(Boolean);
  return (
    names.length > 0 &&
    !servers.some(({serverUrl, serverId}) => [serverUrl, serverId].some((name) => names.includes(name)))
  );
}
