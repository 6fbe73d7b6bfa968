import type {ActionResult} from '@/actions/frame';

// Not built yet.
export async function fetchClassificationBanner(_serverUrl: string, _force = false): Promise<ActionResult<object>> {
  return {};
}
