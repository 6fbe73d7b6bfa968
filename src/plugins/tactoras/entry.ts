// Not built yet.
export async function handleTactoraReconnect(_serverUrl: string): Promise<void> {}
