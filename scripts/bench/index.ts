/*
 * Runs the chosen benchmark suites one after the other and prints their results as they arrive.
 * Each suite yields headings, which are printed at once, and figures, which are printed and also
 * collected for the summary. The collected figures decide the exit code, so a script that calls
 * this can tell whether the targets were met.
 */
import './simulated_platform';
import {agentsSuite} from './browser/agents';
import {callsSuite} from './browser/calls';
import {phoneSuite} from './browser/phone';
import {runsSuite} from './browser/runs';
import {browserSuite} from './browser/suite';
import {markdownSuite} from './markdown';
import type {Figure, Suite} from './measure';
import {operatorsSuite} from './operators';
import {postListSuite} from './post_list';
import {recordsSuite} from './records';
import {HEAD, isWithinTarget, lineOf, summaryOf} from './report';
import {serversSuite} from './servers';

/** From the database up to the screen. `npm run bench -- records` runs only the named ones. */
const SUITES: Record<string, {title: string; run: Suite}> = {
  records: {title: 'The record layer, against plain SQL', run: recordsSuite},
  operators: {title: "Storing a server's data, against plain SQL", run: operatorsSuite},
  servers: {title: 'Several servers, against one', run: serversSuite},
  post_list: {title: 'A large channel, against a small one', run: postListSuite},
  markdown: {title: 'Markdown, against the bare parser', run: markdownSuite},
  agents: {title: 'An answer of an agent, in Chromium', run: agentsSuite},
  runs: {title: 'A large run of checklists, in Chromium', run: runsSuite},
  calls: {title: 'A call, in Chromium', run: callsSuite},
  browser: {title: 'The app in Chromium', run: browserSuite},
  phone: {title: 'The app in Chromium at the speed of a usual phone', run: phoneSuite},
};

async function main(names: string[]) {
  // Names are checked before anything runs, so a typing error does not surface after minutes of
  // work. `hasOwn` also refuses inherited names such as `toString`.
  const unknown = names.find((name) => !Object.hasOwn(SUITES, name));
  if (unknown) {
    throw new Error(`There is no suite "${unknown}". Choose from: ${Object.keys(SUITES).join(', ')}.`);
  }
  const figures: Figure[] = [];
  console.log(HEAD);
  for (const name of names) {
    console.log(`\n${SUITES[name].title} (${name})`);
    // The suite goes on only when the next entry is asked for, so printing never runs beside a
    // measurement.
    for await (const entry of SUITES[name].run()) {
      if (typeof entry === 'string') {
        console.log(`\n  ${entry}`);
      } else {
        figures.push(entry);
        console.log(lineOf(entry));
      }
    }
  }
  console.log(`\n${summaryOf(figures)}`);
  // Setting the code rather than exiting lets pending output be written.
  process.exitCode = figures.every(isWithinTarget) ? 0 : 1;
}

const chosen = process.argv.slice(2);
// Without names, all suites run in the order of the table. An error in one ends the whole run
// before the summary.
main(chosen.length > 0 ? chosen : Object.keys(SUITES)).catch((error: unknown) => {
  console.error(error);
  process.exitCode = 1;
});
