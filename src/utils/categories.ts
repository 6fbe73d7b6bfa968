/** A team has one link for each channel, whichever category holds it: moving a channel keeps the link. */
export function makeCategoryChannelId(teamId: string, channelId: string): string {
  return `${teamId}_${channelId}`;
}
