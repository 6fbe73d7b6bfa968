import '@chat_server/calls/media';
import {type CallSeat, joinCall, setVoiceOn} from '@chat_server/state/call';
import {PASSWORD} from '@chat_server/state/user';
import {callApp} from '@test/browser/app';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {CALLS_PLUGIN_ID} from '@/constants/plugins';
import {Screens} from '@/constants/screens';

import type {Figure} from '../measure';
import {END_MARK as mark, hearDirectly, rest, timeUntilHeard} from './in_page';
import {during, SETTLE_MS, showChannel} from './rounds';
import {figure, inTurns} from './suite';
import {timeInAll, type Timing} from './trace';
import {openWorkplace, type Workplace} from './workplace';

const ROUNDS = 5;
const FEW_ROUNDS = 3;
const PARTICIPANTS = 8;
const SILENCE_MS = 10_000;

/**
 * The reference for joining opens only the connection. The reference for a silent call is a page that shows the time.
 */
export async function* callsSuite(): AsyncIterable<Figure | string> {
  const place = await openWorkplace({channels: 5, posts: 60});
  try {
    yield 'From the press on "Join" to the first sound of the other side, against a bare connection to the same server';
    const talking = await beginTalking(place);
    const [joining, bare] = await inTurns(ROUNDS, [() => join(place), () => joinDirectly(place)]);
    yield figure('joining a call', 2, joining, bare);

    yield `Processor time of the page in ${SILENCE_MS / 1000} seconds, against one that shows the time`;
    await sitDown(place, talking);
    const [silence, clock] = await inTurns(FEW_ROUNDS, [() => timeWork(place.page), () => watchClock(place.page)]);
    yield figure(`a silent call of ${PARTICIPANTS}, on its screen`, 2, silence, clock);
  } finally {
    await place.close();
  }
}

/** Lets a person whom the server plays talk on and on in a call. */
async function beginTalking(place: Workplace): Promise<CallSeat> {
  const {server, channel} = place;
  const seat = joinCall(server.state, {channelId: channel.id, userId: 'other', sessionId: 'talking'});
  // The server sends the voices of the people it plays only once a real participant has joined.
  const first = joinDirectly(place);
  await eventually(() => demand(participantsOf(place) === 2));
  await place.page.waitForTimeout(SETTLE_MS);
  setVoiceOn(server.state, seat, true);
  await first;
  return seat;
}

/** Joins the call. Leaving it again is not part of the measured time. */
async function join(place: Workplace): Promise<Timing> {
  const {page} = place;
  const timing = await pressJoin(place);
  await page.getByTestId('calls.current_call_bar.leave').last().click();
  await page.getByText('Leave call', {exact: true}).last().click();
  await eventually(() => demand(participantsOf(place) === 1));
  return timing;
}

async function pressJoin(place: Workplace): Promise<Timing> {
  const {page} = place;
  await showChannel(place);
  await page.waitForTimeout(SETTLE_MS);
  const box = await page.getByTestId('calls.join_call_banner.open').boundingBox();
  const press = () => page.mouse.click((box?.x ?? 0) + 60, (box?.y ?? 0) + 10);
  return timeInAll(page, () => during(page, page.evaluate(timeUntilHeard, {mark}), press));
}

async function joinDirectly({page, server, channel}: Workplace): Promise<Timing> {
  const plain = await page.context().newPage();
  await plain.goto(`${server.url}/api/v4/system/ping`);
  const call = {channelId: channel.id, prefix: `custom_${CALLS_PLUGIN_ID}_`, username: 'alice', password: PASSWORD};
  const timing = await timeInAll(plain, () => plain.evaluate(hearDirectly, {...call, mark}));
  await plain.close();
  return timing;
}

/** Opens the screen of a call in which all are silent. */
async function sitDown(place: Workplace, talking: CallSeat): Promise<void> {
  const {page, server, channel} = place;
  const {state} = server;
  const newcomers = state.users
    .all()
    .filter(({id}) => id !== 'user' && id !== 'other' && state.channelMembers.has(channel.id, id));
  newcomers
    .slice(0, PARTICIPANTS - 2)
    .forEach(({id}) => joinCall(state, {channelId: channel.id, userId: id, sessionId: `${id}s`}));
  await pressJoin(place);
  setVoiceOn(state, talking, false);
  demand(participantsOf(place) === PARTICIPANTS);
  await callApp(page, 'open', Screens.CALL);
  await page.getByTestId('users-list').waitFor();
  await page.waitForTimeout(SETTLE_MS);
}

async function watchClock(page: Page): Promise<Timing> {
  const plain = await page.context().newPage();
  await plain.setContent('<p></p>');
  await plain.evaluate(() => {
    setInterval(() => document.querySelector('p')?.replaceChildren(new Date().toLocaleTimeString()), 1000);
  });
  const timing = await timeWork(plain);
  await plain.close();
  return timing;
}

/** Returns the processor's time as the measured time. */
async function timeWork(page: Page): Promise<Timing> {
  const {processorMs} = await timeInAll(page, () => page.evaluate(rest, {ms: SILENCE_MS, mark}));
  return {ms: processorMs, processorMs};
}

const participantsOf = ({server, channel}: Workplace) =>
  Object.keys(server.state.calls.get(channel.id)?.sessions ?? {}).length;

function demand(holds: boolean): void {
  if (!holds) {
    throw new Error('Not everybody is in the call, or out of it');
  }
}
