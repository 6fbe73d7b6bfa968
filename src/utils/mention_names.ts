// The server keeps a mention as "@anna.le". The composer shows it as "@Anna Le".

import type {MentionPick} from '@/types/draft';

import {findMatches, isNameCharacter, NAME_CHARACTERS} from './characters';
import {type AnyUser, userFields} from './fields';
import type {MarkedText} from './marked_text';
import {SITE} from './mention_patterns';
import {displayUsername} from './user';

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

/** A code block, which may have no end yet, or a code span within a line. */
const CODE = /```[\s\S]*?(?:```|$)|`[^`\n]*`/;
/** What stays as it is written: code, and an address like "https://site.example/@name". */
const LITERAL = new RegExp(String.raw`(${CODE.source}|${SITE}@[\w.-]*)`);
/** These names must not stand for a user: such a mention would notify everybody, or begin code. */
const MISLEADING = /^(?:all|channel|here)$|`/i;
/** A first and a last name of 64 letters each. */
const MAX_NAME_LENGTH = 129;
/** A mention with the character before it, unless that belongs to another mention. */
const STORED_MENTION = new RegExp(String.raw`(?:(^|[\s\S])|)@([${NAME_CHARACTERS}\p{M}]+)`, 'gu');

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

/**
 * The pick for a mention of this user. A username is picked as well, since another user may have that text as a name.
 */
export function mentionPickForUser(user: AnyUser): MentionPick {
  return {name: mentionNameOf(user) ?? user.username, username: user.username};
}

/** A pick decides who is meant in its place. A typed name means the same user as before, or the only one who has it. */
export function toStoredMentions(text: string, index: MentionNameIndex, picks: readonly MentionPick[] = []): string {
  if (!text.includes('@')) {
    return text;
  }
  const used = new Set<MentionPick>();
  const lastMeant = new Map<string, string>();
  let stored = '';
  let copiedUpTo = 0;
  for (const {name, start, pick} of findNamedMentions(text, picks, index)) {
    const meant = pick ?? picks.find((old) => old.start === undefined && old.name === name && !used.has(old));
    const username = meant?.username ?? lastMeant.get(name) ?? index.usernameByUniqueActiveName.get(name);
    if (meant) {
      used.add(meant);
      lastMeant.set(name, meant.username);
    }
    // A username stays as it is written: with what touches it, it may be a longer one, or a part of an address.
    if (username && username !== name) {
      const end = start + 1 + name.length;
      const isInWord = [characterBefore(text, start), characterAfter(text, end)].map(isNameCharacter);
      stored += `${text.slice(copiedUpTo, start)}${isInWord[0] ? ' ' : ''}@${username}${isInWord[1] ? ' ' : ''}`;
      copiedUpTo = end;
    }
  }
  return stored + text.slice(copiedUpTo);
}

/**
 * Writes the names of people in place of their usernames. The result contains picks, so that `toStoredMentions` finds
 * the same users again, and leaves other words alone.
 */
export function toDisplayMentions(message: string, index: MentionNameIndex): MarkedText {
  const picks: MentionPick[] = [];
  let text = '';
  for (const [i, piece] of message.split(LITERAL).entries()) {
    let copiedUpTo = 0;
    for (const {0: found, 1: before, 2: run, index: at} of isLiteral(i) ? [] : findMatches(piece, STORED_MENTION)) {
      const username = findUsername(run, index);
      const isMention = before !== undefined && !isNameCharacter(before);
      const name = (isMention && index.displayNameByUsername.get(username.toLowerCase())) || username;
      const start = at + found.length - run.length - 1;
      text += piece.slice(copiedUpTo, start);
      picks.push({name, username, start: text.length});
      text += `@${name}`;
      copiedUpTo = start + 1 + username.length;
    }
    text += piece.slice(copiedUpTo);
  }
  return {text, picks};
}

function mentionNameOf(user: AnyUser): string | undefined {
  const name = displayUsername(user, undefined, {useFallback: false}).trim();
  return name === user.username || MISLEADING.test(name) ? undefined : name;
}

/**
 * Outside of what is literal, finds the name that follows each "@": the one that was picked there, or else the longest
 * known name that ends at a word boundary. If the picked "@Anna Le" has become "@Anna Lee", that longer name counts.
 */
function findNamedMentions(text: string, picks: readonly MentionPick[], index: MentionNameIndex) {
  const pickedNames = picks.map(({name}) => name);
  const mentions: {name: string; start: number; pick?: MentionPick}[] = [];
  let end = 0;
  for (const [i, piece] of text.split(LITERAL).entries()) {
    let start = text.indexOf('@', end);
    end += piece.length;
    while (!isLiteral(i) && start >= 0 && start < end) {
      const picked = longest(picks.filter((put) => put.start === start && text.startsWith(put.name, start + 1)));
      // Looks up each beginning of the text, not each name: an organisation has many, and this runs at each key.
      const [behind] = text.slice(start + 1, start + 1 + MAX_NAME_LENGTH).split('@', 1);
      const known = Array.from({length: behind.length}, (_, last) => behind.slice(0, last + 1)).filter((name) =>
        index.usernameByUniqueActiveName.has(name),
      );
      const whole = longest(
        [...pickedNames, ...known].filter((name) => isNameAt(text, start, name)).map((name) => ({name})),
      );
      const isWhole = picked && !isNameCharacter(characterAfter(text, start + 1 + picked.name.length));
      const pick = isWhole || (picked?.name.length ?? 0) > (whole?.name.length ?? 0) ? picked : undefined;
      const name = (pick ?? whole)?.name ?? '';
      if (name) {
        mentions.push({name, start, pick});
      }
      start = text.indexOf('@', start + 1 + name.length);
    }
  }
  return mentions;
}

function longest<T extends {name: string}>(found: readonly T[]): T | undefined {
  return found.reduce<T | undefined>(
    (best, one) => (one.name.length > (best?.name.length ?? 0) ? one : best),
    undefined,
  );
}

function isNameAt(text: string, start: number, name: string): boolean {
  return (
    text.startsWith(name, start + 1) &&
    !isNameCharacter(characterBefore(text, start)) &&
    !isNameCharacter(characterAfter(text, start + 1 + name.length))
  );
}

/** Empty at the start of the text. Looks at two code units, since a character may be a surrogate pair. */
function characterBefore(text: string, place: number): string {
  return Array.from(text.slice(Math.max(0, place - 2), place)).at(-1) ?? '';
}

/** Dots and hyphens belong to a username only when more of it follows: else they are the sentence's. */
function characterAfter(text: string, place: number): string {
  let next = place;
  while (text[next] === '.' || text[next] === '-') {
    next++;
  }
  return Array.from(text.slice(next, next + 2)).at(0) ?? '';
}

/** Dots at the end may be the username's or the sentence's. */
function findUsername(run: string, {displayNameByUsername}: MentionNameIndex): string {
  let username = run;
  while (!displayNameByUsername.has(username.toLowerCase()) && username.endsWith('.')) {
    username = username.slice(0, -1);
  }
  return username;
}

/** Splitting at a pattern with one group leaves the matches in the odd places. */
function isLiteral(place: number) {
  return place % 2 === 1;
}
