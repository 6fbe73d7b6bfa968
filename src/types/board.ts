/** A stored view of a channel's board. What a record leaves out has not changed. */
export type RawBoardView = {
  id: string;
  channel_id?: string;
  type?: string;
  creator_id?: string;
  title?: string;
  description?: string;
  sort_order?: number;
  props?: Record<string, unknown>;
  create_at?: number;
  update_at?: number;
  delete_at?: number;
};
