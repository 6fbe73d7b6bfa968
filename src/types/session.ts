/**
 * Describes a user's session; only `device_id` and `props` may be missing.
 */
export type RawSession = {
  id: string;
  user_id: string;
  device_id?: string;
  create_at: number;
  expires_at: number;
  props?: {csrf?: string; os?: string};
};
