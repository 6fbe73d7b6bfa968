import {ringtonesWith} from './ringtones';

/** Each sound begins when the test lets it. */
function playedRingtones() {
  const begin: Array<() => void> = [];
  const ringing = new Set<number>();
  const ringtones = ringtonesWith(async () => {
    const turn = begin.length;
    await new Promise<void>((resolve) => begin.push(resolve));
    ringing.add(turn);
    return () => ringing.delete(turn);
  });
  return {ringtones, begin, ringing: () => [...ringing]};
}

test('only the latest sound rings, and none that was stopped before it began', async () => {
  const {ringtones, begin, ringing} = playedRingtones();
  const starts = [ringtones.start('calls_calm', 0), ringtones.start('calls_urgent', 0)];
  begin.forEach((go) => go());
  await Promise.all(starts);
  expect(ringing()).toEqual([1]);

  const late = ringtones.start('calls_calm', 0);
  expect(ringing()).toEqual([]);
  await ringtones.stop();
  begin[2]();
  await late;
  expect(ringing()).toEqual([]);
});

test('a sound ends after its time, and the time of an earlier one does not end it', async () => {
  jest.useFakeTimers();
  const {ringtones, begin, ringing} = playedRingtones();
  const first = ringtones.start('calls_calm', 30);
  begin[0]();
  await first;
  jest.advanceTimersByTime(20_000);
  const second = ringtones.start('calls_calm', 30);
  begin[1]();
  await second;
  jest.advanceTimersByTime(29_000);
  expect(ringing()).toEqual([1]);
  jest.advanceTimersByTime(2000);
  expect(ringing()).toEqual([]);
});
