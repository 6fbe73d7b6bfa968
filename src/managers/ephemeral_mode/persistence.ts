import type {ActionResult} from '@/actions/frame';
import type {ClientConfig} from '@/types/config';

// Not built yet.
export async function reconcilePersistenceFlag(_serverUrl: string, _config: ClientConfig): Promise<boolean> {
  return false;
}

// Not built yet.
export async function applyPersistenceModeChange(_serverUrl: string): Promise<ActionResult> {
  return {};
}
