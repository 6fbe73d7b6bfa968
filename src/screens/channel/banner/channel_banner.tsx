// Not built yet.
export function ChannelBanner(_props: {channelId: string; isTopItem: boolean; skipHeaderOffset?: boolean}) {
  return null;
}
