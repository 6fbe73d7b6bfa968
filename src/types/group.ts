/**
 * Describes a group's record, in which only `allow_reference` and `member_count` may be missing.
 */
export type RawGroup = {
  id: string;
  name: string;
  display_name: string;
  description: string;
  source: string;
  remote_id: string;
  create_at: number;
  update_at: number;
  delete_at: number;
  allow_reference?: boolean;
  member_count?: number;
};
