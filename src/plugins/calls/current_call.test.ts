/*
 * Checks what the current call shows for a limited time: reactions, captions and the warning about
 * bad sound. The clock is stopped before each test and moved by hand, so that both sides of a time
 * limit can be tested to the millisecond. Bob's session is put into the calls state first, because
 * `newCurrentCall` builds on the call found there.
 */
import {stopClock} from '@test/clock';

import {Calls} from '@/constants/call';

import {
  newCurrentCall,
  processMeanOpinionScore,
  receivedCaption,
  setCallQualityAlertDismissed,
  userReacted,
} from './current_call';
import {DefaultCall, getCurrentCall, observeCurrentCall, setCallsState} from './state';

const SERVER = 'https://chat.example.com';

beforeEach(() => {
  stopClock();
  const bob = {userId: 'bob', sessionId: 'bobs', muted: true, raisedHand: 0};
  const call = {...DefaultCall, id: 'call', channelId: 'channel', sessions: {bobs: bob}};
  setCallsState(SERVER, {myUserId: 'alice', calls: {channel: call}, enabled: {}});
  newCurrentCall(SERVER, 'channel', 'alice');
});

function react(name: string, timestamp: number) {
  userReacted(SERVER, 'channel', {session_id: 'bobs', emoji: {name}, timestamp});
}

function stream() {
  return getCurrentCall()?.reactionStream.map(({name, count}) => `${name} ${count}`);
}

test('the same emoji counts up, moves to the front, and stays as long as it is used', () => {
  react('tada', 1);
  react('wave', 2);
  // Half the time passes before the second `tada`, which starts its time anew. After the next half
  // `wave` is gone and `tada` remains, and after one more half `tada` goes too, along with Bob's
  // own reaction.
  jest.advanceTimersByTime(Calls.REACTION_TIMEOUT / 2);
  react('tada', 3);
  expect(stream()).toEqual(['tada 2', 'wave 1']);
  jest.advanceTimersByTime(Calls.REACTION_TIMEOUT / 2);
  expect(stream()).toEqual(['tada 2']);
  expect(getCurrentCall()?.sessions.bobs.reaction?.emoji.name).toBe('tada');
  jest.advanceTimersByTime(Calls.REACTION_TIMEOUT / 2);
  expect([stream(), getCurrentCall()?.sessions.bobs.reaction]).toEqual([[], undefined]);
});

test('the oldest emoji give way to new ones', () => {
  // Runs up to and including the limit, so there is one emoji too many and `emoji0` has to go.
  for (let count = 0; count <= Calls.REACTION_LIMIT; count++) {
    react(`emoji${count}`, count);
  }
  expect(stream()).toHaveLength(Calls.REACTION_LIMIT);
  expect(stream()).not.toContain('emoji0 1');
});

test('a caption stays its time, unless the speaker goes on', () => {
  const say = (text: string, channel_id = 'channel') =>
    receivedCaption(SERVER, {channel_id, session_id: 'bobs', user_id: 'bob', text});
  const shown = () => Object.values(getCurrentCall()?.captions ?? {}).map(({text}) => text);
  say('Good');
  jest.advanceTimersByTime(Calls.CAPTION_TIMEOUT - 1);
  // Comes one millisecond before the first caption would vanish. It replaces that caption and gets
  // the full time for itself.
  say('morning');
  // A caption from another channel must neither show up nor replace Bob's.
  say('elsewhere', 'town-square');
  jest.advanceTimersByTime(Calls.CAPTION_TIMEOUT - 1);
  expect(shown()).toEqual(['morning']);
  jest.advanceTimersByTime(1);
  expect(shown()).toEqual([]);
});

test('the warning about the quality comes once, and stays away for a while after it was dismissed', () => {
  const alerts: (boolean | undefined)[] = [];
  const subscription = observeCurrentCall().subscribe((call) => alerts.push(call?.callQualityAlert));
  // 3.4 raises the warning, a second 3.4 changes nothing, 3.5 withdraws it and the last 3.4 raises
  // it again. Dismissing it gives the next false.
  [4, 3.4, 3.4, 3.5, 3.4].forEach(processMeanOpinionScore);
  setCallQualityAlertDismissed();
  jest.advanceTimersByTime(Calls.CALL_QUALITY_RESET_MS - 1);
  // One millisecond too early, so even the worst score stays without a warning. The same score
  // after the next millisecond brings the final true.
  processMeanOpinionScore(1);
  jest.advanceTimersByTime(1);
  processMeanOpinionScore(1);
  subscription.unsubscribe();
  expect(alerts).toEqual([false, true, false, true, false, true]);
});
