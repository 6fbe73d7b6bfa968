import './simulated_platform';
import {markdownSuite} from './markdown';
import type {Figure, Suite} from './measure';
import {operatorsSuite} from './operators';
import {postListSuite} from './post_list';
import {recordsSuite} from './records';

/** One line a suite. `npm run bench -- records` runs only the named ones. */
const SUITES: Record<string, Suite> = {
  markdown: markdownSuite,
  operators: operatorsSuite,
  post_list: postListSuite,
  records: recordsSuite,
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
function report({name, ms, referenceMs, target}: Figure): boolean {
  const ratio = ms / referenceMs;
  const isWithin = ratio <= target;
  const times = `${ms.toPrecision(3)} ms / ${referenceMs.toPrecision(3)} ms`;
  console.log(
    `  ${isWithin ? 'ok  ' : 'SLOW'}  ${ratio.toFixed(2).padStart(6)}  target ${String(target).padEnd(4)} ${name} (${times})`,
  );
  return isWithin;
}

const chosen = process.argv.slice(2);
main(chosen.length > 0 ? chosen : Object.keys(SUITES)).catch((error: unknown) => {
  console.error(error);
  process.exitCode = 1;
});
