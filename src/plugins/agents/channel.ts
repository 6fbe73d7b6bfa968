// Not built yet.
export function AskAgentsOption(_props: {channelId: string}) {
  return null;
}
