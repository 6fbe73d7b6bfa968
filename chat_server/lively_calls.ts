import type {RawUser} from '@/types/user';

import {usersIn} from './state/access';
import {
  addCaption,
  type Call,
  type CallSeat,
  joinCall,
  leaveCall,
  raiseHand,
  reactInCall,
  setUnmuted,
  setVoiceOn,
  shareScreen,
} from './state/call';
import {newId} from './state/ids';
import {sessionsOf} from './state/session';
import type {ChatState} from './state/state';

type Played = {
  state: ChatState;
  isPlayed: (user: RawUser) => boolean;
  wait: (time: number) => Promise<unknown>;
  /** How long somebody talks, in milliseconds. */
  breath: number;
};

const RINGS = 10;

/** Between these turns of the speech, the speaker also shares a screen. */
const SCREEN_TURNS = {first: 2, last: 6};

/** The lines are said one after the other, again and again. */
const SPEECH = [
  'Good morning! Can you hear me?',
  'The tests on the old phone went well.',
  'Let me show you the slide for Thursday.',
  'As you see, the release notes are what is left.',
  'Who would like to write them?',
];

/** Somebody raises a hand before this turn, and lowers it after speaking. */
const HAND_TURN = 4;

/** Lets colleagues take part in calls. They leave when nobody who has signed in is left. */
export function createCallers({state, isPlayed, wait, breath}: Played) {
  const enter = (channelId: string, {id}: RawUser) => joinCall(state, {channelId, userId: id, sessionId: newId()});
  const isInCompany = ({sessions}: Call) =>
    Object.values(sessions).some(({user_id}) => sessionsOf(state, user_id).length > 0);

  async function talk(seat: CallSeat): Promise<void> {
    setUnmuted(state, seat, true);
    for (let turn = 0; isInCompany(seat.call); turn++) {
      if (turn === SCREEN_TURNS.first || turn === SCREEN_TURNS.last) {
        shareScreen(state, seat, turn === SCREEN_TURNS.first);
      }
      if (seat.session.unmuted) {
        setVoiceOn(state, seat, true);
        addCaption(state, seat, SPEECH[turn % SPEECH.length]);
        await wait(breath);
        setVoiceOn(state, seat, false);
      }
      if (seat.session.raised_hand) {
        raiseHand(state, seat, false);
        reactInCall(state, seat, {name: '+1', unified: '1F44D'});
      }
      await wait(breath * 2);
      if (turn + 1 === HAND_TURN && isInCompany(seat.call)) {
        raiseHand(state, seat, true);
      }
    }
    leaveCall(state, seat);
  }

  return {
    /** Somebody joins a call that has begun. */
    async joinIn(channelId: string): Promise<void> {
      await wait(breath);
      const call = state.calls.get(channelId);
      const colleague = usersIn(state, channelId).find(isPlayed);
      if (call && colleague && isInCompany(call)) {
        await talk(enter(channelId, colleague));
      }
    },

    /** Hangs up when nobody answers. */
    async ring(channelId: string, caller: RawUser): Promise<void> {
      const seat = enter(channelId, caller);
      for (let rings = 0; rings < RINGS && !isInCompany(seat.call); rings++) {
        await wait(breath);
      }
      await talk(seat);
    },
  };
}
