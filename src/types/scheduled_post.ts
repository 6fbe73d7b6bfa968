/*
 * Types a message that is due at `scheduled_at`, built from the parts of posts and drafts. Its
 * `metadata` is a draft's, so it can carry mention picks and burn-on-read settings besides a
 * post's own.
 */
import type {DraftMetadata} from './draft';
import type {FileInfo} from './file';
import type {PostPriority, PostProps} from './post';

export type RawScheduledPost = {
  id: string;
  channel_id: string;
  root_id: string;
  user_id: string;
  message: string;
  create_at: number;
  update_at: number;
  scheduled_at: number;
  processed_at?: number;
  error_code?: string;
  type?: string;
  priority?: PostPriority;
  props?: PostProps;
  metadata?: DraftMetadata;
  files?: FileInfo[];
  file_ids?: string[];
};

/** By team id; those of direct and group conversations stand under "directChannels". */
export type ScheduledPostsOfTeam = Record<string, RawScheduledPost[] | null>;
