// Not built yet.
export function useGMasDMNotice(_channelId: string): void {}
