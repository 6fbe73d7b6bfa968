// Not built yet.
export async function loadCallForChannel(_serverUrl: string, _channelId: string): Promise<object> {
  return {};
}
