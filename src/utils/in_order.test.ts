import {inOrder} from './in_order';
import {delay} from './promises';

test('work under a key waits for all that came before it, also when the first piece has ended', async () => {
  const inTurn = inOrder();
  const done: string[] = [];
  const work = (name: string) => async () => void done.push(name);
  let endSecond = () => {};
  const isEnding = new Promise<void>((resolve) => (endSecond = resolve));
  const first = inTurn(['key'], work('first'));
  const second = inTurn(['key'], () => isEnding.then(work('second')));
  await first;
  await delay(0);
  const third = inTurn(['key'], work('third'));
  await inTurn(['other'], work('other'));
  await delay(0);
  endSecond();
  await Promise.all([second, third]);
  expect(done).toEqual(['first', 'other', 'second', 'third']);
});
