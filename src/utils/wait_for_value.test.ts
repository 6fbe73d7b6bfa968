import {Subject} from 'rxjs';

import {waitForValue} from './wait_for_value';

test('time in which the device stands still does not count as time that passes', async () => {
  const done$ = new Subject<boolean>();
  const waiting = waitForValue(done$, Boolean, 50).then(() => 'goes on');
  const standstill = performance.now() + 100;
  while (performance.now() < standstill);
  // What was due meanwhile needs a few more turns.
  const work = new Promise((resolve) => setTimeout(() => setTimeout(() => resolve('still works'))));
  expect(await Promise.race([waiting, work])).toBe('still works');
  done$.next(true);
  await waiting;
});
