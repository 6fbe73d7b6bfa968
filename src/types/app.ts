/** What an app offers at one place. It has one of `bindings`, `form` and `submit`. */
export type AppBinding = {
  app_id?: string;
  label?: string;
  location?: string;
  icon?: string;
  hint?: string;
  description?: string;
  bindings?: AppBinding[];
  form?: AppForm;
  submit?: AppCall;
};

export type AppForm = {
  title?: string;
  header?: string;
  footer?: string;
  icon?: string;

  /** The name of the field whose options are the form's buttons. */
  submit_buttons?: string;

  /** For the button of a form without such a field. */
  submit_label?: string;
  fields?: AppField[];

  /** Fetches the whole form, and refreshes it. */
  source?: AppCall;
  submit?: AppCall;
};

export type AppField = {
  name?: string;
  type?: string;
  subtype?: string;
  is_required?: boolean;
  readonly?: boolean;
  value?: AppFormValue;
  description?: string;
  label?: string;
  modal_label?: string;
  hint?: string;

  /** Its place among the values of a command. */
  position?: number;

  /** A change asks the form's `source` for a new form. */
  refresh?: boolean;
  options?: AppSelectOption[];
  multiselect?: boolean;
  lookup?: AppCall;
  min_length?: number;
  max_length?: number;
  min_date?: string;
  max_date?: string;

  /** In minutes. */
  time_interval?: number;
  datetime_config?: {location_timezone?: string; time_interval?: number; allow_manual_time_entry?: boolean};
};

export type AppSelectOption = {label?: string; value?: string; icon_data?: string};

export type AppFormValue = string | boolean | AppSelectOption | AppSelectOption[] | null;

/** How much of each object (`post`, `channel`, `acting_user` ...) the plugin adds to a call. */
type AppExpand = Record<string, string>;

export type AppCall = {path?: string; expand?: AppExpand};

export type AppContext = {
  app_id?: string;
  location?: string;
  channel_id?: string;
  team_id?: string;
  post_id?: string;
  root_id?: string;
};

/** To run a call: `{...call, context, values}`. */
export type AppCallRequest = AppCall & {
  context: AppContext;
  values?: Record<string, unknown>;
  raw_command?: string;
  selected_field?: string;
  query?: string;
};

/** Without a `type` it is an "ok" reply. */
export type AppCallResponse = {
  type?: string;
  text?: string;
  data?: {items?: AppSelectOption[]; errors?: Record<string, string>};
  form?: AppForm;
  navigate_to_url?: string;
  app_metadata?: {bot_user_id?: string};
};

/** `error` is the app's own refusal, or one that says why its reply is of no use. */
export type AppCallResult = {data: AppCallResponse} | {error: AppCallResponse};
