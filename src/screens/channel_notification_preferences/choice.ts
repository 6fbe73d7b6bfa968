import {NotificationLevel} from '@/constants/notification_level';
import type {ChannelNotifyProps} from '@/types/channel';
import type {UserNotifyProps} from '@/types/user';

const {ALL, DEFAULT, MENTION, NONE} = NotificationLevel;

export const LEVELS = [ALL, MENTION, NONE] as const;

export type PushChoice = {level: NotificationLevel; threadReplies: boolean};

/** In direct and group messages, newer servers treat every message as a mention. */
export function defaultChoice(account: UserNotifyProps, isEverythingMention: boolean): PushChoice {
  const level = LEVELS.find((known) => known === account.push) ?? MENTION;
  return {level: level === MENTION && isEverythingMention ? ALL : level, threadReplies: account.push_threads === ALL};
}

export function storedChoice({push, push_threads}: ChannelNotifyProps, defaults: PushChoice): PushChoice {
  return {
    level: push && push !== DEFAULT ? push : defaults.level,
    threadReplies: push_threads && push_threads !== DEFAULT ? push_threads === ALL : defaults.threadReplies,
  };
}

/** Undefined when nothing has changed. The default level is sent as "default", so that it follows the account's. */
export function propsToSave(
  choice: PushChoice,
  defaults: PushChoice,
  stored: ChannelNotifyProps,
  isCRTEnabled: boolean,
): ChannelNotifyProps | undefined {
  const push = choice.level === defaults.level ? DEFAULT : choice.level;
  const push_threads = choice.threadReplies ? ALL : MENTION;
  const isChanged = push !== (stored.push || DEFAULT) || (isCRTEnabled && push_threads !== stored.push_threads);
  return isChanged ? {push, ...(isCRTEnabled && {push_threads})} : undefined;
}
