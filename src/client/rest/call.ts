import type {CallsVersion, IceServer, RawCallJob, RawCallsConfig, RawChannelCall} from '@/types/call';
import {safeArrayCast} from '@/utils/json';

import {ClientBase, type StatusAnswer} from './base';
import {pathSegment} from './path_segment';
import type {RequestGroupLabel} from './request_options';

export class ClientCalls extends ClientBase {
  async getEnabled(): Promise<boolean> {
    const {enabled} = await this.get<{enabled: boolean}>(`${this.getCallsRoute()}/enabled`);
    return enabled;
  }

  async getCallsConfig(groupLabel?: RequestGroupLabel): Promise<RawCallsConfig> {
    return this.get(`${this.getCallsRoute()}/config`, {groupLabel});
  }

  async getVersion(groupLabel?: RequestGroupLabel): Promise<CallsVersion> {
    return this.get(`${this.getCallsRoute()}/version`, {groupLabel});
  }

  async genTURNCredentials(): Promise<IceServer[]> {
    return safeArrayCast(await this.get<IceServer[]>(`${this.getCallsRoute()}/turn_credentials`));
  }

  async getCalls(groupLabel?: RequestGroupLabel): Promise<RawChannelCall[]> {
    return safeArrayCast(await this.get<RawChannelCall[]>(`${this.getCallsRoute()}/channels`, {groupLabel}));
  }

  async getCallForChannel(channelId: string): Promise<RawChannelCall> {
    return this.get(this.getCallRoute(channelId));
  }

  async enableChannelCalls(channelId: string, enabled: boolean): Promise<RawChannelCall> {
    return this.post(this.getCallRoute(channelId), {enabled});
  }

  async startCallRecording(channelId: string): Promise<RawCallJob> {
    return this.post(`${this.getCallRoute(channelId)}/recording/start`);
  }

  async stopCallRecording(channelId: string): Promise<RawCallJob> {
    return this.post(`${this.getCallRoute(channelId)}/recording/stop`);
  }

  /** Stops the ringing for the current user. */
  async dismissCall(channelId: string): Promise<StatusAnswer> {
    return this.post(`${this.getCallRoute(channelId)}/dismiss`);
  }

  /** Ends the call for everybody. */
  async endCall(channelId: string): Promise<StatusAnswer> {
    return this.post(`${this.getCallRoute(channelId)}/end`);
  }

  async hostMake(channelId: string, userId: string): Promise<StatusAnswer> {
    return this.post(`${this.getCallRoute(channelId)}/host/make`, {user_id: userId});
  }

  async hostMute(channelId: string, sessionId: string): Promise<StatusAnswer> {
    return this.post(`${this.getCallRoute(channelId)}/host/mute`, {session_id: sessionId});
  }

  async hostMuteOthers(channelId: string): Promise<StatusAnswer> {
    return this.post(`${this.getCallRoute(channelId)}/host/mute_others`);
  }

  async hostScreenOff(channelId: string, sessionId: string): Promise<StatusAnswer> {
    return this.post(`${this.getCallRoute(channelId)}/host/screen_off`, {session_id: sessionId});
  }

  async hostLowerHand(channelId: string, sessionId: string): Promise<StatusAnswer> {
    return this.post(`${this.getCallRoute(channelId)}/host/lower_hand`, {session_id: sessionId});
  }

  async hostRemove(channelId: string, sessionId: string): Promise<StatusAnswer> {
    return this.post(`${this.getCallRoute(channelId)}/host/remove`, {session_id: sessionId});
  }

  private getCallRoute(channelId: string) {
    return `${this.getCallsRoute()}/channels/${pathSegment(channelId)}`;
  }
}
