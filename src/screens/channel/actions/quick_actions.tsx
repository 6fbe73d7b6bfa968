// Not built yet.
export function openChannelQuickActions(_props: {channelId: string; callsEnabled: boolean; isDMorGM: boolean}): void {}
