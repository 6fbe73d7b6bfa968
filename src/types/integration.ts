export type SlashCommand = {
  id: string;
  /** The command's word, without the slash. */
  trigger: string;
  display_name: string;
  /** Whether it is offered while typing. */
  auto_complete: boolean;
  auto_complete_hint: string;
  auto_complete_desc: string;
  icon_url?: string;
  autocomplete_icon_data?: string;
};

export type CommandSuggestion = {
  Complete: string;
  Suggestion: string;
  Hint: string;
  Description: string;
  IconData: string;
};

export type CommandArgs = {channel_id: string; team_id: string; root_id?: string; parent_id?: string};

/** The answer to a slash command or to a button in a post. `trigger_id` announces a dialog. */
export type ActionResponse = {trigger_id?: string; goto_location?: string};

export type DialogElement = {
  name?: string;
  type?: string;
  subtype?: string;
  display_name?: string;
  help_text?: string;
  placeholder?: string;
  default?: string;
  optional?: boolean;
  min_length?: number;
  max_length?: number;
  options?: {text?: string; value?: string}[];
  multiselect?: boolean;

  /** "users", "channels" or "dynamic"; else it has `options`. */
  data_source?: string;
  data_source_url?: string;

  /** A change asks the server for the dialog anew. */
  refresh?: boolean;
  min_date?: string;
  max_date?: string;
  time_interval?: number;
  datetime_config?: {location_timezone?: string; time_interval?: number; allow_manual_time_entry?: boolean};
};

export type InteractiveDialog = {
  callback_id?: string;
  title?: string;
  introduction_text?: string;
  icon_url?: string;
  elements?: DialogElement[];
  submit_label?: string;
  notify_on_cancel?: boolean;
  state?: string;

  /** The address that fresh fields are asked from. */
  source_url?: string;
};

/** A dialog as the server announces it, under the id that the command or button behind it was answered with. */
export type InteractiveDialogConfig = {trigger_id: string; url?: string; dialog: InteractiveDialog};

export type DialogSubmission = {
  url?: string;
  callback_id: string;
  state: string;
  user_id: string;
  channel_id: string;
  team_id: string;
  /** By element name. */
  submission: Record<string, unknown>;
  cancelled: boolean;
  /** "refresh" asks for fresh fields after a change. */
  type?: string;
};

/** `errors` stand by element name; `form` is the dialog's next step. */
export type DialogResponse = {error?: string; errors?: Record<string, string>; type?: string; form?: unknown};

export type DialogLookupResponse = {items?: {text: string; value: string}[]};
