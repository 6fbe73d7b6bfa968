import type {DraftMetadata, MentionPick} from '@/types/draft';

const VESK_MENTIONS_KEY = 'vesk_mentions';

/** What the user writes, with the names that were picked from a list. */
export type MarkedText = {text: string; picks: readonly MentionPick[]};

type Message = {message: string; metadata: DraftMetadata | null};

export function markedTextOf(draft: Message | undefined): MarkedText {
  return {text: draft?.message ?? '', picks: getMentionPicks(draft?.metadata)};
}

export function getMentionPicks(metadata: DraftMetadata | null | undefined): MentionPick[] {
  const picks = metadata?.[VESK_MENTIONS_KEY];
  return Array.isArray(picks)
    ? picks.filter((pick) => typeof pick?.name === 'string' && typeof pick.username === 'string')
    : [];
}

export function withMentionPicks(
  metadata: DraftMetadata | null | undefined,
  picks: readonly MentionPick[],
): DraftMetadata {
  return {...metadata, [VESK_MENTIONS_KEY]: [...picks]};
}

/**
 * Moves each pick with its name, and drops it when the name is deleted or changed. `cursor` is the position in the
 * field before or after the change. It tells which of two equal names was deleted.
 */
export function changeMarkedText({text, picks}: MarkedText, changed: string, cursor: number): MarkedText {
  if (picks.length === 0 || text === changed) {
    return {text: changed, picks};
  }
  const [from, to] = findReplaced(text, changed, cursor);
  const kept = picks.flatMap((pick) => {
    if (pick.start === undefined || pick.start + 1 + pick.name.length <= from) {
      return pick;
    }
    return pick.start >= to ? {...pick, start: pick.start + changed.length - text.length} : [];
  });
  return {text: changed, picks: kept};
}

/**
 * Makes the change from `shown` to `typed` in a text whose beginning its writer has not seen yet: something was put
 * there or was sent meanwhile.
 */
export function retypeMarkedText(current: MarkedText, shown: string, typed: string, cursor: number): MarkedText {
  const {text} = current;
  if (!shown) {
    return joinMarkedTexts(current, {text: typed, picks: []});
  }
  const [from, to] = findReplaced(shown, typed, cursor);
  const inserted = typed.slice(from, typed.length - shown.length + to);
  const [, sameFrom] = findReplaced(shown, text, 0);
  const placeNow = (place: number) => Math.max(place, sameFrom) + text.length - shown.length;
  const changed = text.slice(0, placeNow(from)) + inserted + text.slice(placeNow(to));
  return changeMarkedText(current, changed, placeNow(to));
}

/** Keeps the picks of a text that somebody has written anew. Each means its user wherever its name is now. */
export function rewriteMarkedText({picks}: MarkedText, rewritten: string): MarkedText {
  return {text: rewritten, picks: picks.map(({name, username}) => ({name, username}))};
}

export function joinMarkedTexts(earlier: MarkedText, later: MarkedText): MarkedText {
  if (!earlier.text || !later.text) {
    return earlier.text ? earlier : later;
  }
  const joined = earlier.text.endsWith('\n') ? earlier.text : `${earlier.text}\n`;
  const moved = later.picks.map((pick) =>
    pick.start === undefined ? pick : {...pick, start: pick.start + joined.length},
  );
  return {text: joined + later.text, picks: [...earlier.picks, ...moved]};
}

/** What has been written after `sent`, or `undefined` if the text does not begin with that. */
export function withoutBeginning(marked: MarkedText, sent: string): MarkedText | undefined {
  if (marked.text === sent) {
    return {text: '', picks: []};
  }
  return marked.text.startsWith(sent) ? changeMarkedText(marked, marked.text.slice(sent.length), 0) : undefined;
}

/** The range of `before` that has been replaced in `after`. */
function findReplaced(before: string, after: string, cursor: number): [from: number, to: number] {
  const shorter = Math.min(before.length, after.length);
  // When "@" becomes "@@", nobody can tell which is new. The first one counts, so a name behind it stays whole.
  const tails = [before.slice(cursor), after.slice(cursor)].filter(
    (tail) => before.endsWith(tail) && after.endsWith(tail),
  );
  let same = Math.max(0, ...tails.map(({length}) => length));
  let from = 0;
  while (from < shorter - same && before[from] === after[from]) {
    from++;
  }
  while (same < shorter - from && before.at(-1 - same) === after.at(-1 - same)) {
    same++;
  }
  return [from, before.length - same];
}
