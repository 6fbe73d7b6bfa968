/*
 * Compares the app holding a large amount of data with the same app holding little, or with a
 * plain page, and offers the helpers that other browser suites use for their figures. Two
 * workplaces stay open throughout, and three groups of measurements run on them one after the
 * other. Each group yields a heading, has its rounds run by inTurns and turns the summarized
 * timings into figures. Results come out as they are ready, and both workplaces are closed even if
 * a group fails.
 */
import {type Figure, median} from '../measure';
import {HOSTILE_MESSAGES, LONG_MESSAGE} from './hostile_messages';
import {
  longestFrameOfPress,
  pressChannel,
  receive,
  scrollChannels,
  scrollPlainText,
  scrollPosts,
  startAgain,
  typeMessage,
  typePlainText,
} from './rounds';
import type {Timing} from './trace';
import {openWorkplace, type Workplace} from './workplace';

const ROUNDS = 5;
/** The number of rounds for what takes many seconds. */
const FEW_ROUNDS = 3;
/**
 * A limit in milliseconds is compared with the time itself, while a bare number as a target is a
 * ratio to the reference.
 */
export const FRAME_LIMIT = {ms: 100};

type Timings = Timing & {worstMs: number};

/** The reference is the same app with next to nothing stored, or the same page with plain text. */
export async function* browserSuite(): AsyncIterable<Figure | string> {
  const large = await openWorkplace({channels: 2000, posts: 100_000});
  const small = await openWorkplace({channels: 5, posts: 60});
  try {
    yield* waits(large, small);
    yield* frames(large, small);
    yield* hostileMessages(small);
  } finally {
    await Promise.all([large.close(), small.close()]);
  }
}

async function* waits(large: Workplace, small: Workplace) {
  yield 'Time until the messages show: 2,000 channels and 100,000 posts, against 5 and 60';
  // The results come back in the order of this list, not in the order of their speed.
  const [start, smallStart, stalledStart] = await inTurns(FEW_ROUNDS, [
    () => startAgain(large),
    () => startAgain(small),
    () => startAgain(large, {isStalled: true}),
  ]);
  yield figure('second start', 1.5, start, smallStart);
  // The ordinary start of the same large workplace is the reference here. If it takes 1,000 ms,
  // the stalled one may take 1,200 ms.
  yield figure('the same while the server answers nothing, against while it does', 1.2, stalledStart, start);

  const [press, smallPress] = await inTurns(ROUNDS, [() => pressChannel(large), () => pressChannel(small)]);
  yield figure('press on a channel', 2, press, smallPress);
}

async function* frames(large: Workplace, small: Workplace) {
  yield 'Longest frame with 2,000 channels and 100,000 posts, against a page of plain text';
  const [plainScroll, opening, posts, channels] = await inTurns(FEW_ROUNDS, [
    () => scrollPlainText(small),
    () => longestFrameOfPress(large),
    () => scrollPosts(large),
    () => scrollChannels(large),
  ]);
  yield figure('opening a channel', FRAME_LIMIT, opening, plainScroll);
  yield figure('scrolling 2,000 posts', FRAME_LIMIT, posts, plainScroll);
  yield figure('scrolling 2,000 channels', FRAME_LIMIT, channels, plainScroll);

  const [typing, plainTyping] = await inTurns(FEW_ROUNDS, [() => typeMessage(large), () => typePlainText(small)]);
  yield figure('typing a message', FRAME_LIMIT, typing, plainTyping);
}

async function* hostileMessages(place: Workplace) {
  yield 'Longest frame when a hostile message of 16,000 characters arrives, against one of plain words';
  // The long plain message must stay first, because the first result is split off below as the
  // reference for all the others.
  const messages = [LONG_MESSAGE, ...Object.values(HOSTILE_MESSAGES)];
  const [plain, ...hostile] = await inTurns(
    ROUNDS,
    messages.map((message) => () => receive(place, message)),
  );
  // Keys and values of one object come in the same order, so `index` finds the result that belongs
  // to each kind.
  yield* Object.keys(HOSTILE_MESSAGES).map((kind, index) => figure(kind, FRAME_LIMIT, hostile[index], plain));
}

/** Runs the rounds in turn, so that a busy moment of the machine slows all of them alike. */
export async function inTurns(count: number, rounds: Array<() => Promise<Timing>>): Promise<Timings[]> {
  const all = rounds.map((): Timing[] => []);
  // Two rounds and a count of 3 run as A, B, A, B, A, B. They never overlap, which matters because
  // rounds may share a page. The count must be at least 1, or there is no median.
  for (let turn = 0; turn < count; turn++) {
    for (const [place, round] of rounds.entries()) {
      all[place].push(await round());
    }
  }
  // Both medians are taken separately, so the time and the processor time may come from different
  // rounds. Of five times, the third smallest counts and the largest is kept as the worst.
  return all.map((timings) => ({
    ms: median(timings.map(({ms}) => ms)),
    worstMs: Math.max(...timings.map(({ms}) => ms)),
    processorMs: median(timings.map(({processorMs}) => processorMs)),
  }));
}

/**
 * Only the median time of the reference is kept; its worst round and its processor time are
 * dropped.
 */
export function figure(name: string, target: Figure['target'], ours: Timings, reference: Timing): Figure {
  return {name, target, ...ours, referenceMs: reference.ms};
}
