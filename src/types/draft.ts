import type {FileInfo} from './file';
import type {PostMetadata} from './post';

export type RawDraft = {
  channel_id: string;
  root_id: string;
  message?: string;
  files?: FileInfo[];
  metadata?: DraftMetadata;
  update_at?: number;
  type?: string;
};

export type DraftMetadata = PostMetadata & {borConfig?: BurnOnReadConfig; vesk_mentions?: MentionPick[]};

export type BurnOnReadConfig = {enabled: boolean; borDurationSeconds: number; borMaximumTimeToLiveSeconds: number};

/** Whom a display name stood for when it was picked: several people can share one. */
export type MentionPick = {name: string; username: string};
