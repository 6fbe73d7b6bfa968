import type {Figure} from '../measure';
import {longestFrameOfPress, pressChannel, scrollChannels, scrollPosts, startAgain} from './rounds';
import {figure, FRAME_LIMIT, inTurns} from './suite';
import type {Timing} from './trace';
import {openWorkplace, type Workplace} from './workplace';

const ROUNDS = 3;
/** How much slower a usual phone's processor is than that of a desktop computer. */
const SLOWDOWN = 4;

/** The reference is the same work at full speed. */
export async function* phoneSuite(): AsyncIterable<Figure | string> {
  const place = await openWorkplace({channels: 2000, posts: 100_000});
  const measure = async (name: string, target: Figure['target'], round: (place: Workplace) => Promise<Timing>) => {
    const [slow, fast] = await inTurns(ROUNDS, [() => slowly(place, round), () => round(place)]);
    return figure(name, target, slow, fast);
  };
  try {
    yield `The page's processor ${SLOWDOWN} times as slow, with 2,000 channels and 100,000 posts, against full speed`;
    yield await measure('second start, until the messages show', {ms: 2500}, startAgain);
    yield await measure('press on a channel, until they show', {ms: 300}, pressChannel);
    yield await measure('longest frame of opening a channel', FRAME_LIMIT, longestFrameOfPress);
    yield await measure('of scrolling 2,000 posts', FRAME_LIMIT, scrollPosts);
    yield await measure('of scrolling 2,000 channels', FRAME_LIMIT, scrollChannels);
  } finally {
    await place.close();
  }
}

/** Runs a round with a slow processor. The browser is fast again once the session that slowed it has ended. */
async function slowly(place: Workplace, round: (place: Workplace) => Promise<Timing>): Promise<Timing> {
  const session = await place.page.context().newCDPSession(place.page);
  await session.send('Emulation.setCPUThrottlingRate', {rate: SLOWDOWN});
  const timing = await round(place);
  await session.detach();
  return timing;
}
