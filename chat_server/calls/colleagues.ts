import type {RtpPacket} from 'werift';

import {WebsocketEvents} from '@/constants/websocket';

import type {ServerEvent} from '../state/events';
import {createVoice, showSlide} from './recordings';

type Colleague = {voice: ReturnType<typeof createVoice>; endSlide?: () => void};

/** Sends a packet to everybody in the channel's call. Each voice and each screen has a line of its own. */
type Broadcast = (channelId: string, line: string, kind: 'audio' | 'video', packet: RtpPacket) => void;

/** Lets the colleagues that the server plays be heard while they speak, and seen while they share a screen. */
export function createColleagues(broadcast: Broadcast) {
  const colleagues = new Map<string, Colleague>();

  function enter(channelId: string, sessionId: string): Colleague {
    const colleague = {voice: createVoice((packet) => broadcast(channelId, sessionId, 'audio', packet))};
    colleagues.set(sessionId, colleague);
    return colleague;
  }

  return function follow({name, audience}: ServerEvent, sessionId: string): void {
    const channelId = audience.channel_id ?? '';
    const colleague = colleagues.get(sessionId) ?? enter(channelId, sessionId);
    switch (name) {
      case WebsocketEvents.CALLS_USER_VOICE_ON:
        colleague.voice.start();
        break;
      case WebsocketEvents.CALLS_USER_VOICE_OFF:
        colleague.voice.stop();
        break;
      case WebsocketEvents.CALLS_SCREEN_ON: {
        const line = `${sessionId} ${Date.now()}`;
        colleague.endSlide = showSlide((packet) => broadcast(channelId, line, 'video', packet));
        break;
      }
      case WebsocketEvents.CALLS_SCREEN_OFF:
        colleague.endSlide?.();
        break;
      case WebsocketEvents.CALLS_USER_LEFT:
        colleague.voice.stop();
        colleague.endSlide?.();
        colleagues.delete(sessionId);
        break;
    }
  };
}
