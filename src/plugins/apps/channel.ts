/** A row for each action that an installed app offers for channels. */
// Not built yet.
export function ChannelInfoAppBindings(_props: {channelId: string; dismissChannelInfo: () => Promise<void>}) {
  return null;
}
