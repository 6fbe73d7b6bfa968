/** A press opens something within this time, if at all. */
const OPENS_WITHIN_MS = 3000;
/** On a busy machine a place can take much longer, and what was typed or pasted for it must not be lost. */
const CONTENT_WAITS_MS = 30_000;
/** Whoever pauses for so long has seen that nothing opened. */
const SENTENCE_ENDS_AFTER_MS = 2000;

/** Letters that were typed before the composer that they are meant for was there. */
export type EarlyLetters = {
  /** How far their thread or channel is: a server is asked for it, it opens, its composer is there, or it has none. */
  place: 'asked' | 'opening' | 'there' | 'refused';
  /** The user writes in another field by now. */
  hasLeft: boolean;
  /** For the moment nothing can move, as while an input method puts a word together. */
  isBusy: boolean;
  /** There is something that must not be lost: text or files. */
  hasContent: boolean;
  waitedMs: number;
  /** Since the last letter. */
  pausedMs: number;
};

/** What happens to the letters next: the composer gets them, or the draft of their place keeps them. */
export function fateOf(letters: EarlyLetters): 'given' | 'kept' | 'waiting' {
  const {place, hasLeft, isBusy, hasContent, waitedMs, pausedMs} = letters;
  if (hasLeft) {
    return 'kept';
  }
  if (isBusy || place === 'asked') {
    return 'waiting';
  }
  if (place === 'there') {
    return 'given';
  }
  // After a refusal, the rest of the sentence is still caught: it is not meant for the conversation beneath, nor are
  // its spaces for a button.
  const isOver =
    place === 'refused'
      ? pausedMs > SENTENCE_ENDS_AFTER_MS
      : waitedMs > (hasContent ? CONTENT_WAITS_MS : OPENS_WITHIN_MS);
  return isOver ? 'kept' : 'waiting';
}
