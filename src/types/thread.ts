import type {RawPost} from './post';
import type {RawUser} from './user';

export type RawThread = {
  /** The id of the root post. */
  id: string;
  reply_count: number;
  last_reply_at: number;
  last_viewed_at?: number;
  is_following?: boolean;
  unread_replies?: number;
  unread_mentions?: number;
  delete_at?: number;
  participants?: RawUser[] | null;
  post?: RawPost;
};

export type ThreadList = {
  threads: RawThread[] | null;
  total?: number;
  total_unread_threads?: number;
  total_unread_mentions?: number;
};
