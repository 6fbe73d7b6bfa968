import {setImmediate} from 'node:timers/promises';
import {setFlagsFromString} from 'node:v8';
import {runInNewContext} from 'node:vm';

const ROUNDS = 9;

export type Figure = {
  name: string;
  /** The median of the rounds. */
  ms: number;
  worstMs: number;
  /** The time of the plainest way to do the same work, in the same run: a ratio says the same on every machine. */
  referenceMs: number;
  /** The highest ratio that passes; for what must feel instant, the longest time. It is the median that counts. */
  target: number | {ms: number};
  /** What the page's thread worked of `ms`. Other programs on the machine change it far less. */
  processorMs?: number;
};

/** A text among the figures is the heading of those that follow. */
export type Suite = () => AsyncIterable<Figure | string>;

type Work = () => unknown;

/** Sets one round up, outside the measured time, and gives the work to be timed. */
export type Round = () => Work | Promise<Work>;

setFlagsFromString('--expose-gc');
const collectGarbage: () => void = runInNewContext('gc');

/** Medians of rounds that take turns, so that a busy moment of the machine slows both alike. */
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
  // A weak reference holds its object until the present task has ended.
  await setImmediate();
  collectGarbage();
  const start = performance.now();
  await work();
  return performance.now() - start;
}

export function median(values: number[]): number {
  return values.toSorted((one, other) => one - other)[Math.floor(values.length / 2)];
}
