import {useObserved} from '@/database/hooks';
import {observeConfigValue} from '@/database/queries/config';
import {useServer} from '@/database/server_context';
import {isMinimumServerVersion} from '@/utils/server_version';

import {
  getCallsConfig,
  getCallsState,
  useCallsConfig,
  useCallsState,
  useChannelsWithCalls,
  useCurrentCall,
} from './state';

export type ChannelCalls = {
  /** The plugin is on, and calls are enabled in the channel. */
  isEnabled: boolean;
  groupCallsAllowed: boolean;
};

export function useChannelCalls(channelId: string): ChannelCalls {
  const {serverUrl, database} = useServer();
  const {pluginEnabled, DefaultEnabled, GroupCallsAllowed = false} = useCallsConfig(serverUrl);
  const {[channelId]: choice} = useCallsState(serverUrl).enabled;
  const version = useObserved(() => observeConfigValue(database, 'Version'), [database]);
  return {
    isEnabled: pluginEnabled && (choice ?? (DefaultEnabled || isMinimumServerVersion(version, 7, 6))),
    groupCallsAllowed: GroupCallsAllowed,
  };
}

/** Whether to invite the user to the channel's call: not when in it, nor when the invitation was turned down. */
export function useShowsJoinBanner(serverUrl: string, channelId: string): boolean {
  const hasCall = useChannelsWithCalls(serverUrl)[channelId] ?? false;
  const {calls, myUserId} = useCallsState(serverUrl);
  const current = useCurrentCall();
  const isCurrent = current?.serverUrl === serverUrl && current.channelId === channelId;
  return hasCall && !calls[channelId]?.dismissed[myUserId] && !isCurrent;
}

/** Whether the channel's call takes nobody else. `joinFromView` checks that by itself. */
export function useIsCallFull(serverUrl: string, channelId: string): boolean {
  // Called only so that the view is drawn again when the answer may have changed.
  useCallsConfig(serverUrl);
  useCallsState(serverUrl);
  return isCallFull(serverUrl, channelId);
}

export function isCallFull(serverUrl: string, channelId: string): boolean {
  const count = Object.keys(getCallsState(serverUrl).calls[channelId]?.sessions ?? {}).length;
  const {MaxCallParticipants = 0} = getCallsConfig(serverUrl);
  return MaxCallParticipants > 0 && count >= MaxCallParticipants;
}
