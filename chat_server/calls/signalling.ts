import {unzlibSync} from 'fflate';

import {CALLS_PLUGIN_ID} from '@/constants/plugins';

import type {Input} from '../http/input';
import {type CallSeat, joinCall, leaveCall, raiseHand, reactInCall, setUnmuted, setVoiceOn} from '../state/call';
import type {EventName} from '../state/events';
import type {ChatState} from '../state/state';
import type {createColleagues, MediaPeer} from './media';

const PREFIX = `custom_${CALLS_PLUGIN_ID}_` as const;

/** How long somebody stays in a call without a socket. */
const PATIENCE_MS = 10_000;

const SPEECH_BYTES = 50;
const SILENCE_MS = 600;

/** A socket that a client has opened for a call. */
export type CallLine = {id: string; userId: string; send: (name: EventName, data: Record<string, unknown>) => void};

type Participant = CallSeat & {
  line: CallLine;
  media?: MediaPeer;
  /** Runs while the participant speaks. */
  silence?: ReturnType<typeof setTimeout>;
  /** Runs while the participant has no socket. */
  goodbye?: ReturnType<typeof setTimeout>;
};

/** Knows who is in which call, answers what clients tell the calls plugin, and passes voices on to the others. */
export function createCallSignalling(state: ChatState) {
  /** The keys are session ids. A session has the id of its first socket. */
  const participants = new Map<string, Participant>();

  let followColleague: ReturnType<typeof createColleagues> | undefined;

  state.listeners.add((event) => {
    const sessionId = 'session_id' in event.data ? String(event.data.session_id) : '';
    if (sessionId && !participants.has(sessionId)) {
      followColleague?.(event, sessionId);
    }
  });

  const find = (lineId: string) => [...participants.values()].find(({line}) => line.id === lineId);

  function join(line: CallLine, sessionId: string, data: Input): void {
    const channelId = data.field('channelID').text();
    const refusal = refusalFor(line.userId, channelId);
    if (refusal) {
      line.send(`${PREFIX}error`, {connID: sessionId, data: refusal});
      return;
    }
    const [title, threadId] = ['title', 'threadID'].map((name) => data.field(name).text(''));
    const seat = joinCall(state, {channelId, userId: line.userId, sessionId, title, threadId});
    const participant: Participant = {...seat, line};
    participants.set(sessionId, participant);
    connectSound(participant).catch((error: unknown) => console.error('The practice server has no sound:', error));
  }

  function refusalFor(userId: string, channelId: string): string | undefined {
    const {MaxCallParticipants = 0} = state.callsConfig;
    const count = Object.keys(state.calls.get(channelId)?.sessions ?? {}).length;
    if (!state.channelMembers.has(channelId, userId)) {
      return 'Only members of the channel can join its call.';
    }
    return MaxCallParticipants > 0 && count >= MaxCallParticipants ? 'The call is full.' : undefined;
  }

  async function connectSound(participant: Participant): Promise<void> {
    const {createColleagues, MediaPeer} = await import('./media');
    followColleague ??= createColleagues((channelId, ...packet) =>
      participants.forEach(({call, media}) => call.channel_id === channelId && media?.send(...packet)),
    );
    const {session_id} = participant.session;
    if (participants.get(session_id) !== participant) {
      return;
    }
    participant.media = new MediaPeer(
      (text) => tell(participant, 'signal', {data: text}),
      (packet) => {
        noteSpeech(participant, packet.payload.length);
        othersOf(participant).forEach((other) => other.media?.send(session_id, 'audio', packet));
      },
    );
    tell(participant, 'join', {});
  }

  /** Small packets are silence. */
  function noteSpeech(participant: Participant, size: number): void {
    if (size < SPEECH_BYTES) {
      return;
    }
    if (!participant.silence) {
      setVoiceOn(state, participant, true);
    }
    clearTimeout(participant.silence);
    participant.silence = setTimeout(() => {
      participant.silence = undefined;
      setVoiceOn(state, participant, false);
    }, SILENCE_MS);
  }

  /** Whoever the server does not know joins anew: after a restart it has forgotten all participants. */
  function rejoin(line: CallLine, data: Input): void {
    const sessionId = data.field('originalConnID').text();
    const participant = participants.get(sessionId);
    if (participant?.line.userId !== line.userId) {
      return join(line, sessionId, data);
    }
    clearTimeout(participant.goodbye);
    participant.line = line;
  }

  function leave(participant: Participant): void {
    clearTimeout(participant.goodbye);
    clearTimeout(participant.silence);
    participants.delete(participant.session.session_id);
    participant.media?.close();
    leaveCall(state, participant);
  }

  function othersOf({call, session}: Participant): Participant[] {
    return [...participants.values()].filter((other) => other.call === call && other.session !== session);
  }

  function tell({line, session}: Participant, event: string, data: object): void {
    line.send(`${PREFIX}${event}`, {connID: session.session_id, ...data});
  }

  return {
    isCallAction: (action: string) => action.startsWith(PREFIX),

    perform(line: CallLine, action: string, data: Input): void {
      const name = action.slice(PREFIX.length);
      if (name === 'join') {
        return join(line, line.id, data);
      }
      if (name === 'reconnect') {
        return rejoin(line, data);
      }
      const participant = find(line.id);
      if (!participant) {
        return;
      }
      switch (name) {
        case 'leave':
          return leave(participant);
        case 'mute':
        case 'unmute':
          return setUnmuted(state, participant, name === 'unmute');
        case 'raise_hand':
        case 'unraise_hand':
          return raiseHand(state, participant, name === 'raise_hand');
        case 'react':
          return reactInCall(state, participant, JSON.parse(data.field('data').text()));
        case 'ice':
          return participant.media?.receive(data.field('data').text());
        case 'sdp':
          return participant.media?.receive(new TextDecoder().decode(unzlibSync(data.field('data').bytes())));
      }
    },

    /** Called when a socket has closed. The participant has left unless they come back in time. */
    lost(lineId: string): void {
      const participant = find(lineId);
      if (participant) {
        clearTimeout(participant.goodbye);
        participant.goodbye = setTimeout(() => leave(participant), PATIENCE_MS);
      }
    },

    clear: () => participants.forEach(leave),
  };
}
