// Not built yet.
export function ChannelHeaderBookmarks(_props: {channelId: string}) {
  return null;
}
