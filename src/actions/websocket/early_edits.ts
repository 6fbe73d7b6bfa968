import {SECOND} from '@/constants/durations';
import type {RawPost} from '@/types/post';
import {ExpiringMap} from '@/utils/expiring_map';
import {perServer} from '@/utils/per_server';

const LIFETIME = 30 * SECOND;

const earlyEdits = perServer(
  () => new ExpiringMap<RawPost>(LIFETIME),
  (edits) => edits.clear(),
);

/** An edit can arrive before its post is stored. The post's handler then stores the edited version. */
export function getEarlyEdit(serverUrl: string, postId: string): RawPost | undefined {
  return earlyEdits.get(serverUrl).get(postId);
}

export function addEarlyEdit(serverUrl: string, post: RawPost): void {
  const last = getEarlyEdit(serverUrl, post.id);
  if (!last || post.edit_at >= last.update_at) {
    earlyEdits.get(serverUrl).set(post.id, post);
  }
}
