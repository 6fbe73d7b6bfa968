/**
 * Types properties as definitions and values that share the same ids and timestamps; a value
 * points to its definition through `field_id`.
 */
type PropertyRecord = {
  id: string;
  group_id: string;
  target_id: string;
  target_type: string;
  create_at: number;
  update_at: number;
  delete_at: number;
  created_by?: string;
  updated_by?: string;
};

export type RawPropertyField = PropertyRecord & {
  name: string;
  type: string;
  object_type: string;
  attrs?: Record<string, unknown>;
  protected?: boolean;
  permission_field?: unknown;
  permission_values?: unknown;
  permission_options?: unknown;
};

/**
 * `value` is `unknown`, so it must be narrowed before use.
 */
export type RawPropertyValue = PropertyRecord & {field_id: string; value: unknown};
