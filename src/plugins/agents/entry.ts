import type {ActionResult} from '@/actions/frame';

// Not built yet.
export async function checkIsAgentsPluginEnabled(_serverUrl: string): Promise<ActionResult> {
  return {};
}

// Not built yet.
export async function fetchAgents(_serverUrl: string): Promise<ActionResult> {
  return {};
}

// Not built yet.
export async function handleAgentsReconnect(_serverUrl: string): Promise<void> {}
