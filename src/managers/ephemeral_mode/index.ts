// Not built yet.
export const EphemeralModeManager = {
  async init(_credentials: {serverUrl: string}[]): Promise<void> {},
  cleanup(): void {},
  async addServer(_serverUrl: string): Promise<void> {},
  removeServer(_serverUrl: string): void {},
};
