type FloatingCallProps = {
  channelId?: string;
  showJoinCallBanner?: boolean;
  isInACall?: boolean;
  showIncomingCalls?: boolean;
  includeBookmarkBar?: boolean;
  includeChannelBanner?: boolean;
  channelsScreen?: boolean;
  threadScreen?: boolean;
};

// Not built yet.
export function FloatingCallContainer(_props: FloatingCallProps) {
  return null;
}

// Not built yet.
export function ChannelInfoStartButton(_props: {channelId: string; dismissChannelInfo: () => Promise<void>}) {
  return null;
}
