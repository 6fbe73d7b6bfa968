// The server keeps a mention as "@anna.le". The composer shows it as "@Anna Le".

import type {DraftMetadata, MentionPick} from '@/types/draft';

import {isNameCharacter} from './characters';
import {type AnyUser, userFields} from './fields';
import {displayUsername} from './user';

export const VESK_MENTIONS_KEY = 'vesk_mentions';
const MAX_PICKS = 50;

export type MentionNameIndex = {
  /** Everybody who has a name besides the username, deactivated users too. */
  displayNameByUsername: ReadonlyMap<string, string>;
  /** The names that exactly one active user bears. */
  usernameByUniqueActiveName: ReadonlyMap<string, string>;
};

export const EMPTY_MENTION_NAME_INDEX: MentionNameIndex = {
  displayNameByUsername: new Map(),
  usernameByUniqueActiveName: new Map(),
};

/** A fence, which may stay open, or a span within one line. */
const CODE = /(```[\s\S]*?(?:```|$)|`[^`\n]*`)/;
const STORED_MENTION = /(^|[\s\S])@([a-z0-9._-]+)/giu;

export function buildMentionNameIndex(users: readonly AnyUser[]): MentionNameIndex {
  const displayNameByUsername = new Map<string, string>();
  const usernameByUniqueActiveName = new Map<string, string>();
  const sharedNames = new Set<string>();
  for (const user of users) {
    const name = mentionNameOf(user);
    if (!name) {
      continue;
    }
    displayNameByUsername.set(user.username, name);
    if (!userFields(user).deleteAt) {
      if (usernameByUniqueActiveName.has(name)) {
        sharedNames.add(name);
      }
      usernameByUniqueActiveName.set(name, user.username);
    }
  }
  sharedNames.forEach((name) => usernameByUniqueActiveName.delete(name));
  return {displayNameByUsername, usernameByUniqueActiveName};
}

/** A user without a display name needs a pick too when the username is what somebody else is called. */
export function mentionPickForUser(user: AnyUser, index: MentionNameIndex): MentionPick | undefined {
  const {username} = user;
  const name = mentionNameOf(user) ?? (index.usernameByUniqueActiveName.has(username) ? username : undefined);
  return name ? {name, username} : undefined;
}

export function getMentionPicks(metadata: DraftMetadata | null | undefined): MentionPick[] {
  const picks = metadata?.[VESK_MENTIONS_KEY];
  return Array.isArray(picks)
    ? picks.filter((pick) => typeof pick?.name === 'string' && typeof pick.username === 'string')
    : [];
}

/** Older picks of the name stay only as far as `text` still mentions it: a deleted namesake must not come back. */
export function withMentionPick(picks: readonly MentionPick[], pick: MentionPick, text: string): MentionPick[] {
  const mentions = findNamedMentions(text, [...picks.map(({name}) => name), pick.name]);
  let room = mentions.filter(({name}) => name === pick.name).length;
  return [...picks.filter(({name}) => name !== pick.name || room-- > 0), pick].slice(-MAX_PICKS);
}

export function toStoredMentions(text: string, index: MentionNameIndex, picks: readonly MentionPick[] = []): string {
  if (!text.includes('@')) {
    return text;
  }
  const mentions = findNamedMentions(text, [
    ...picks.map(({name}) => name),
    ...index.usernameByUniqueActiveName.keys(),
  ]);
  let stored = '';
  let copiedUpTo = 0;
  for (const mention of mentions) {
    const namesakes = mentions.filter(({name}) => name === mention.name);
    const picked = picks.filter(({name}) => name === mention.name).map(({username}) => username);
    const usernames = picked.length === namesakes.length ? picked : [...new Set(picked)];
    const username =
      usernames[namesakes.indexOf(mention)] ?? usernames.at(-1) ?? index.usernameByUniqueActiveName.get(mention.name);
    stored += text.slice(copiedUpTo, mention.start) + username;
    copiedUpTo = mention.start + mention.name.length;
  }
  return stored + text.slice(copiedUpTo);
}

/** The picks lead `toStoredMentions` back to the same people. */
export function toDisplayMentions(message: string, index: MentionNameIndex): {message: string; picks: MentionPick[]} {
  const picks: MentionPick[] = [];
  function display(match: string, before: string, run: string, at: number, piece: string) {
    if (before && isNameCharacter(before)) {
      return match;
    }
    const pick = findByUsername(run.toLowerCase(), index);
    if (!pick) {
      picks.push(...keepAsWritten(piece.slice(at + before.length), index));
      return match;
    }
    picks.push(pick);
    return `${before}@${pick.name}${run.slice(pick.username.length)}`;
  }
  const pieces = message.split(CODE).map((piece, i) => (isCode(i) ? piece : piece.replace(STORED_MENTION, display)));
  return {message: pieces.join(''), picks};
}

function mentionNameOf(user: AnyUser): string | undefined {
  const name = displayUsername(user, undefined, {useFallback: false}).trim();
  return name === user.username ? undefined : name;
}

/** Outside code, each "@" opens the longest of the names that follows it as a whole. `start` is that of the name. */
function findNamedMentions(text: string, names: readonly string[]) {
  const mentions: {name: string; start: number}[] = [];
  let offset = 0;
  for (const [i, piece] of text.split(CODE).entries()) {
    let at = isCode(i) ? -1 : piece.indexOf('@');
    while (at >= 0) {
      const name = longestNameAfter(piece, at, names);
      if (name) {
        mentions.push({name, start: offset + at + 1});
      }
      at = piece.indexOf('@', at + 1 + name.length);
    }
    offset += piece.length;
  }
  return mentions;
}

function longestNameAfter(text: string, at: number, names: readonly string[]): string {
  // Two units, since a character may be a surrogate pair.
  const before = Array.from(text.slice(Math.max(0, at - 2), at)).at(-1);
  if (before && isNameCharacter(before)) {
    return '';
  }
  const endsAt = (end: number) => end === text.length || !isNameCharacter(Array.from(text.slice(end, end + 2))[0]);
  return names
    .filter((name) => text.startsWith(name, at + 1) && endsAt(at + 1 + name.length))
    .reduce((longest, name) => (name.length > longest.length ? name : longest), '');
}

/** Dots at the end may be the username's or the sentence's. */
function findByUsername(run: string, {displayNameByUsername}: MentionNameIndex): MentionPick | undefined {
  let username = run;
  while (!displayNameByUsername.has(username) && username.endsWith('.')) {
    username = username.slice(0, -1);
  }
  const name = displayNameByUsername.get(username);
  return name ? {name, username} : undefined;
}

/** What stays as it is written needs a pick too where it reads like somebody's name. */
function keepAsWritten(rest: string, index: MentionNameIndex): MentionPick[] {
  const name = longestNameAfter(rest, 0, [...index.usernameByUniqueActiveName.keys()]);
  return name ? [{name, username: name}] : [];
}

/** Splitting at a pattern with one group leaves the matches in the odd places. */
function isCode(place: number) {
  return place % 2 === 1;
}
