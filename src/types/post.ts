import type {ChannelType} from './channel';
import type {RawCustomEmoji} from './custom_emoji';
import type {FileInfo} from './file';
import type {RawReaction} from './reaction';
import type {RawUser} from './user';

export type RawPost = {
  id: string;
  channel_id: string;
  /** Empty for a root post. */
  root_id: string;
  user_id: string;
  create_at: number;
  update_at: number;
  edit_at: number;
  delete_at?: number;
  /** Empty for an ordinary message. */
  type: string;
  message: string;
  /** The text as it was typed, when the server has changed it. */
  message_source?: string;
  is_pinned?: boolean;
  props: PostProps;
  metadata?: PostMetadata;
  file_ids?: string[];
  hashtags?: string;
  original_id?: string;
  /** The id under which the sender's device kept the post until the server answered. */
  pending_post_id?: string;
  prev_post_id?: string;
  reply_count?: number;
  last_reply_at?: number;
  is_following?: boolean;
  participants?: RawUser[] | null;
  state?: string;
};

/** Anybody who can post can put anything here: test each value before using it. */
export type PostProps = Record<string, unknown>;

export type PostMetadata = {
  acknowledgements?: PostAcknowledgement[];
  embeds?: PostEmbed[];
  emojis?: RawCustomEmoji[];
  files?: FileInfo[];
  /** By address. */
  images?: Record<string, PostImage | undefined>;
  priority?: PostPriority;
  reactions?: RawReaction[];
  /** By language code. */
  translations?: Record<string, PostTranslation | undefined>;
  /** Burn-on-read: when the revealed post goes, and who has revealed it. */
  expire_at?: number;
  recipients?: string[];
};

export type PostAcknowledgement = {post_id: string; user_id: string; acknowledged_at: number};

export type PostEmbed = {type: string; url?: string; data?: unknown};

export type PostImage = {width: number; height: number; format?: string; frame_count?: number};

export type PostPriority = {
  priority: '' | 'important' | 'urgent';
  requested_ack?: boolean;
  persistent_notifications?: boolean;
};

export type PostTranslation = {
  state: 'ready' | 'processing' | 'unavailable' | 'skipped';
  object?: {message: string};
  source_lang?: string;
};

export type PostList = {
  order: string[];
  posts: Record<string, RawPost>;
  prev_post_id?: string;
  next_post_id?: string;
  has_next?: boolean;
};

export type PostSearchResults = PostList & {matches?: Record<string, string[]>};

export type SearchParams = {
  terms: string;
  is_or_search: boolean;
  include_deleted_channels?: boolean;
  time_zone_offset?: number;
  page?: number;
  per_page?: number;
};

/** What anybody may learn about a post whose link they hold. */
export type PostInfo = {
  channel_id: string;
  channel_type: ChannelType;
  channel_display_name: string;
  has_joined_channel: boolean;
  team_id: string;
  team_type: string;
  team_display_name: string;
  has_joined_team: boolean;
};
