/*
 * Describes a channel's bookmark, whose `type` tells a link from a file; the fields particular to
 * either are optional.
 */
import type {FileInfo} from './file';

export type RawChannelBookmark = {
  id: string;
  channel_id: string;
  owner_id: string;
  type: 'link' | 'file';
  display_name: string;
  sort_order: number;
  create_at: number;
  update_at: number;
  delete_at: number;
  link_url?: string;
  image_url?: string;
  emoji?: string;
  file_id?: string;
  file?: FileInfo;
  original_id?: string;
  parent_id?: string;
};
