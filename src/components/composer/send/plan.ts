import {NOTIFY_ALL_MEMBERS} from '@/constants/draft';
import {General} from '@/constants/general';
import {PostPriorityType, PostTypes} from '@/constants/post';
import type {DraftMetadata} from '@/types/draft';
import type {FileInfo} from '@/types/file';
import type {PostPriority} from '@/types/post';
import {findMatches} from '@/utils/characters';
import type {NamedEmoji} from '@/utils/emoji/names';
import {isReactionMatch} from '@/utils/emoji/text';
import {CODE_REGEX, MENTIONS_REGEX, SPECIAL_MENTIONS_REGEX} from '@/utils/mention_patterns';

export type SendInputs = {
  /** The text with its mentions as usernames, as the server stores it. */
  text: string;
  files: readonly FileInfo[];
  isScheduled: boolean;
  customEmojis: readonly NamedEmoji[];
  enableConfirmNotificationsToChannel: boolean;
  useChannelMentions: boolean;
  membersCount: number;
};

type SendPlan =
  | {kind: 'reaction'; emoji: string; add: boolean}
  | {kind: 'command'}
  | {kind: 'post'; asksAboutFiles: boolean; asksAboutChannel?: 'here' | 'all'};

/** What a press on "send" does, and what the user is asked before. */
export function planSend({text, files, isScheduled, customEmojis, ...channel}: SendInputs): SendPlan {
  const reaction = files.length === 0 && !isScheduled && isReactionMatch(text, customEmojis);
  if (reaction) {
    return {kind: 'reaction', ...reaction};
  }
  if (text.startsWith('/') && !isScheduled) {
    return {kind: 'command'};
  }
  const wakesMany =
    channel.enableConfirmNotificationsToChannel &&
    channel.useChannelMentions &&
    channel.membersCount > NOTIFY_ALL_MEMBERS;
  return {
    kind: 'post',
    asksAboutFiles: !files.every(isUploaded),
    asksAboutChannel: wakesMany ? channelWideMentionOf(text) : undefined,
  };
}

/** An upload that a restart has cut off is not marked as failed, but has no id either. */
export function isUploaded(file: FileInfo): boolean {
  return Boolean(file.id) && !file.failed;
}

/** What the choices in a draft's metadata add to its post. A reply has no priority. */
export function postFieldsOf(metadata: DraftMetadata | null, rootId: string) {
  const priority = rootId ? undefined : metadata?.priority;
  const hasPriority = Boolean(priority?.priority || priority?.requested_ack || priority?.persistent_notifications);
  return {
    ...(hasPriority && {metadata: {priority}}),
    ...(metadata?.borConfig?.enabled && {type: PostTypes.BURN_ON_READ}),
  };
}

export function persistentNotificationsOf(text: string, channelType: string | undefined, priority?: PostPriority) {
  const isEnabled = priority?.priority === PostPriorityType.URGENT && Boolean(priority.persistent_notifications);
  const needsMentions = isEnabled && channelType !== General.DM_CHANNEL;
  const mentionedNames = needsMentions ? findMatches(text, MENTIONS_REGEX).map(([, name]) => name.toLowerCase()) : [];
  return {isEnabled, mentionedNames, noMentionsError: needsMentions && mentionedNames.length === 0};
}

export function getStatusFromSlashCommand(text: string): string {
  const word = text.split(' ', 1)[0].slice(1);
  return General.STATUS_COMMANDS.find((status) => status === word) ?? '';
}

/** "@channel" is the same as "@all", and both reach further than "@here". */
function channelWideMentionOf(text: string): 'here' | 'all' | undefined {
  const names = findMatches(text.replace(CODE_REGEX, ''), SPECIAL_MENTIONS_REGEX).map(([, name]) => name.toLowerCase());
  if (names.length === 0) {
    return undefined;
  }
  return names.every((name) => name === 'here') ? 'here' : 'all';
}
