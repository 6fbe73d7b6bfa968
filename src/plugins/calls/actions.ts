// Not built yet.
export async function loadCallForChannel(_serverUrl: string, _channelId: string): Promise<object> {
  return {};
}

export const userLeftChannelErr = new Error('user has left channel');
export const userRemovedFromChannelErr = new Error('user was removed from channel');

// Not built yet.
export function getCurrentCall(): {channelId: string} | undefined {
  return undefined;
}

// Not built yet.
export function leaveCall(_reason?: Error): void {}
