// Not built yet.
export function OtherMentionsBadge(_props: {channelId: string}) {
  return null;
}
