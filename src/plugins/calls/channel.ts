export type ChannelCalls = {
  /** The plugin is on, and calls are enabled in the channel. */
  isEnabled: boolean;
  groupCallsAllowed: boolean;
  bars: {showJoinCallBanner: boolean; isInACall: boolean; showIncomingCalls: boolean};
};

// Not built yet.
export function useChannelCalls(_channelId: string): ChannelCalls {
  return {
    isEnabled: false,
    groupCallsAllowed: false,
    bars: {showJoinCallBanner: false, isInACall: false, showIncomingCalls: false},
  };
}

// Not built yet.
export function ChannelInfoEnableCalls(_props: {channelId: string}) {
  return null;
}
