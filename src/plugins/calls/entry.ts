import type {ActionResult} from '@/actions/frame';
import type {RequestGroupLabel} from '@/client/rest/request_options';

// Not built yet.
export const CallsManager = {initialize() {}, cleanup() {}};

// Not built yet.
export const CallsNative = {init() {}, cleanup() {}};

// Not built yet.
export function isSupportedServerCalls(_serverVersion?: string): boolean {
  return false;
}

// Not built yet.
export async function loadConfigAndCalls(
  _serverUrl: string,
  _userId: string,
  _groupLabel?: RequestGroupLabel,
): Promise<ActionResult> {
  return {};
}
