/*
 * Turns measured figures into the lines of a text table and a closing summary. A target is either
 * a number, the highest allowed ratio to the reference, or a limit in milliseconds, and
 * `verdictOf` derives the word from it that both the lines and the summary use.
 */
import type {Figure} from './measure';

const COLUMNS = ['median', 'worst', 'processor', 'reference', 'ratio', 'target'];

export const HEAD = row('', COLUMNS, 'times in milliseconds');

export function isWithinTarget({ms, referenceMs, target}: Figure): boolean {
  return typeof target === 'number' ? ms / referenceMs <= target : ms <= target.ms;
}

export function lineOf(figure: Figure): string {
  const {name, ms, worstMs, processorMs, referenceMs, target} = figure;
  // A time that was not measured leaves its cell blank, so the columns still line up.
  const times = [ms, worstMs, processorMs, referenceMs].map((time) => (time === undefined ? '' : short(time)));
  const limit = typeof target === 'number' ? `${target}x` : `${target.ms} ms`;
  return row(verdictOf(figure), [...times, `${short(ms / referenceMs)}x`, limit], name);
}

export function summaryOf(figures: Figure[]): string {
  const count = (verdict: string) => figures.filter((figure) => verdictOf(figure) === verdict).length;
  const summary = `${figures.length - count('SLOW')} of ${figures.length} medians are within their target.`;
  return count('ok*') > 0 ? `${summary} In ${count('ok*')} of them (*) the worst round was above it.` : summary;
}

function verdictOf(figure: Figure) {
  if (!isWithinTarget(figure)) {
    return 'SLOW';
  }
  // A ratio compares medians, so it sets no limit for the worst round.
  return typeof figure.target === 'number' || figure.worstMs <= figure.target.ms ? 'ok' : 'ok*';
}

function row(verdict: string, cells: string[], name: string) {
  return `  ${verdict.padEnd(4)}${cells.map((cell) => cell.padStart(10)).join('')}   ${name}`;
}

function short(value: number): string {
  // Turning the text back into a number drops exponents and trailing zeros: 1234.5 gives "1.23e+3"
  // and then 1230.
  return String(Number(value.toPrecision(3)));
}
