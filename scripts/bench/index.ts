import './simulated_platform';
import {browserSuite} from './browser/suite';
import {markdownSuite} from './markdown';
import type {Figure, Suite} from './measure';
import {operatorsSuite} from './operators';
import {postListSuite} from './post_list';
import {recordsSuite} from './records';
import {serversSuite} from './servers';

/** One line a suite. `npm run bench -- records` runs only the named ones. */
const SUITES: Record<string, Suite> = {
  browser: browserSuite,
  markdown: markdownSuite,
  operators: operatorsSuite,
  post_list: postListSuite,
  records: recordsSuite,
  servers: serversSuite,
};

async function main(names: string[]) {
  const unknown = names.find((name) => !Object.hasOwn(SUITES, name));
  if (unknown) {
    throw new Error(`There is no suite "${unknown}". Choose from: ${Object.keys(SUITES).join(', ')}.`);
  }
  let missed = 0;
  for (const name of names) {
    console.log(`\n${name}`);
    for await (const figure of SUITES[name]()) {
      missed += Number(!report(figure));
    }
  }
  console.log(missed > 0 ? `\n${missed} above target` : '\nAll within target');
  process.exitCode = missed > 0 ? 1 : 0;
}

/** Answers whether the figure is within its target. */
function report({name, ms, referenceMs, target, processorMs}: Figure): boolean {
  const [value, limit, unit] = typeof target === 'number' ? [ms / referenceMs, target, 'x'] : [ms, target.ms, ' ms'];
  const isWithin = value <= limit;
  const processor = processorMs === undefined ? '' : `; processor ${short(processorMs)} ms`;
  const columns = [
    isWithin ? 'ok  ' : 'SLOW',
    `${short(value)}${unit}`.padStart(8),
    `target ${limit}${unit}`.padEnd(13),
    `${name} (${short(ms)} ms / ${short(referenceMs)} ms${processor})`,
  ];
  console.log(`  ${columns.join('  ')}`);
  return isWithin;
}

function short(value: number): number {
  return Number(value.toPrecision(3));
}

const chosen = process.argv.slice(2);
main(chosen.length > 0 ? chosen : Object.keys(SUITES)).catch((error: unknown) => {
  console.error(error);
  process.exitCode = 1;
});
