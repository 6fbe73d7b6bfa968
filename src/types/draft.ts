import type {PostMetadata} from './post';

export type DraftMetadata = PostMetadata & {
  borConfig?: BurnOnReadConfig;
  vesk_mentions?: MentionPick[];
  /** Marks the draft of a reply whose thread was deleted, so that it can no longer be sent. */
  isThreadDeleted?: boolean;
};

export type BurnOnReadConfig = {enabled: boolean; borDurationSeconds: number; borMaximumTimeToLiveSeconds: number};

/**
 * Whom a display name stands for: several people can share one. `start` is the place of its "@" in the text; drafts of
 * earlier versions lack it, and their picks go by the order of the mentions.
 */
export type MentionPick = {name: string; username: string; start?: number};
