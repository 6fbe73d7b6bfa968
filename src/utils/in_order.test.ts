import {startDetached} from './detached';
import {fewInTurn, inOrder} from './in_order';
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

test('neighbours that run together hold up what comes after them, and not each other', async () => {
  const inTurn = inOrder();
  const running: string[] = [];
  const ends = new Map<string, () => void>();
  const start = (name: string, options?: {together: boolean}) =>
    inTurn(['key'], () => new Promise<void>((resolve) => ends.set(name, resolve) && running.push(name)), options);
  const work = [start('alone'), start('a', {together: true}), start('b', {together: true}), start('last')];
  const shown = [];
  for (const name of ['alone', 'b', 'a', 'last']) {
    await delay(0);
    shown.push(running.join(' '));
    ends.get(name)?.();
  }
  await Promise.all(work);
  expect(shown).toEqual(['alone', 'alone a b', 'alone a b', 'alone a b last']);
});

test('few run at once, the wanted first, and one without end holds up the others only for a while', async () => {
  const inTurn = fewInTurn(2, 50);
  const begun: string[] = [];
  const start = (name: string, isWanted = true) =>
    startDetached(
      inTurn(
        'key',
        () => new Promise(() => begun.push(name)),
        () => isWanted,
      ),
      name,
    );
  ['a', 'b'].forEach((name) => start(name));
  start('left behind', false);
  ['c', 'd'].forEach((name) => start(name));
  expect(begun).toEqual(['a', 'b']);
  await delay(60);
  expect(begun).toEqual(['a', 'b', 'c', 'd']);
  await delay(60);
  expect(begun).toEqual(['a', 'b', 'c', 'd', 'left behind']);
});
