import type {RawPropertyField, RawPropertyValue} from './property';

/** The template that runs are started from. */
export type RawTactora = {
  id: string;
  title: string;
  description: string;
  team_id: string;
  public: boolean;
  last_run_at: number;
  active_runs: number;
  members?: Array<{user_id: string}> | null;

  // What a run starts from.
  /** With "create_new_channel", runs usually get a channel of their own. */
  channel_mode?: string;
  channel_name_template?: string;
  run_summary_template_enabled?: boolean;
  run_summary_template?: string;
};

export type RawTactoraRun = {
  id: string;

  /** Empty for a channel's own checklist. */
  tactora_id: string;
  type?: string;
  name: string;
  description: string;
  is_active: boolean;
  owner_user_id: string;
  team_id: string;
  channel_id: string;
  post_id?: string;
  create_at: number;
  update_at: number;

  /** 0 while the run is open. */
  end_at: number;
  active_stage: number;
  active_stage_title: string;
  participant_ids: string[] | null;
  summary: string;
  current_status: string;
  last_status_update_at: number;

  /** In nanoseconds. */
  previous_reminder: number;
  retrospective_enabled: boolean;
  retrospective: string;
  retrospective_published_at: number;
  items_order: string[] | null;
  checklists?: RawChecklist[] | null;
  property_fields?: RawRunPropertyField[] | null;
  property_values?: RawPropertyValue[] | null;

  // What the next status update starts from.
  reminder_message_template?: string;
  status_posts?: Array<{id: string; delete_at: number}> | null;
  status_update_broadcast_channels_enabled?: boolean;
  broadcast_channel_ids?: string[] | null;
};

export type RawChecklist = {
  id: string;
  title: string;
  update_at: number;
  items_order: string[] | null;
  items?: RawChecklistItem[] | null;
};

/** Empty while the task is open. */
export type ChecklistItemState = '' | 'in_progress' | 'closed' | 'skipped';

export type RawChecklistItem = {
  id: string;
  title: string;
  description: string;
  state: ChecklistItemState;
  state_modified: number;
  assignee_id?: string;
  assignee_modified: number;
  command?: string;
  command_last_run: number;
  due_date: number;
  completed_at: number;
  task_actions?: string[] | null;
  condition_action?: string;
  condition_reason?: string;
  update_at: number;
};

/** Its `attrs` may come as JSON text. */
export type RawRunPropertyField = Omit<RawPropertyField, 'object_type' | 'attrs'> & {
  attrs?: string | RawPropertyField['attrs'];
};

export type TactoraRunMetadata = {followers?: string[] | null};

export type TactoraPage<Item> = {items: Item[]; total_count: number; page_count: number; has_more: boolean};

type PageParams = {page?: number; per_page?: number; team_id?: string; sort?: string; direction?: 'asc' | 'desc'};

export type TactoraRunsParams = PageParams & {
  channel_id?: string;
  participant_id?: string;
  statuses?: string[];
  since?: number;
};

export type TactorasParams = PageParams & {search_term?: string};

/** `reminder` is in seconds. */
export type StatusUpdate = {message: string; reminder?: number; finishRun: boolean};
