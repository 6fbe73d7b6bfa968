import {inOrder} from './in_order';
import {delay} from './promises';

test('work under a key waits for all that came before it, also when the first piece has ended', async () => {
  const inTurn = inOrder();
  const done: string[] = [];
  const work = (name: string, ms: number) => () => delay(ms).then(() => done.push(name));
  const first = inTurn(['key'], work('first', 0));
  const second = inTurn(['key'], work('second', 20));
  await first;
  await delay(0);
  await Promise.all([second, inTurn(['key'], work('third', 0)), inTurn(['other'], work('other', 0))]);
  expect(done).toEqual(['first', 'other', 'second', 'third']);
});
