import {setImmediate} from 'node:timers/promises';
import {setFlagsFromString} from 'node:v8';
import {runInNewContext} from 'node:vm';

const ROUNDS = 9;

export type Figure = {
  name: string;
  /** The median of the rounds. */
  ms: number;
  worstMs: number;
  /**
   * The time of the plainest way to do the same work in the same run. The ratio of both is the same on every machine.
   */
  referenceMs: number;
  /** The highest ratio that passes or, for what must feel instant, the longest time. The median is what counts. */
  target: number | {ms: number};
  /** How much of `ms` the page's thread was working. Other programs on the machine affect this far less. */
  processorMs?: number;
};

/** A text among the figures is the heading of those that follow. */
export type Suite = () => AsyncIterable<Figure | string>;

type Work = () => unknown;

/** Prepares one round, which is not measured, and returns the work to be timed. */
export type Round = () => Work | Promise<Work>;

setFlagsFromString('--expose-gc');
const collectGarbage: () => void = runInNewContext('gc');

/**
 * Compares the medians of both kinds of rounds. They take turns, so that a busy moment of the machine slows both alike.
 */
export async function compare(name: string, target: number, rounds: {ours: Round; plain: Round}): Promise<Figure> {
  const [ours, plain]: number[][] = [[], []];
  for (let round = 0; round < ROUNDS; round++) {
    ours.push(await time(rounds.ours));
    plain.push(await time(rounds.plain));
  }
  return {name, target, ms: median(ours), worstMs: Math.max(...ours), referenceMs: median(plain)};
}

async function time(round: Round): Promise<number> {
  const work = await round();
  // Objects behind weak references cannot be collected before the present task has ended.
  await setImmediate();
  collectGarbage();
  const start = performance.now();
  await work();
  return performance.now() - start;
}

export function median(values: number[]): number {
  return values.toSorted((one, other) => one - other)[Math.floor(values.length / 2)];
}
