/** An entry of a post's `props.attachments`, as integrations send it. */
export type MessageAttachment = {
  fallback?: string;
  color?: string;
  pretext?: string;
  author_name?: string;
  author_link?: string;
  author_icon?: string;
  title?: string;
  title_link?: string;
  text?: string;
  image_url?: string;
  thumb_url?: string;
  footer?: string;
  footer_icon?: string;
  fields?: MessageAttachmentField[] | null;
  actions?: PostAction[];
};

/** `value` is anything that can be made into a text. */
export type MessageAttachmentField = {title?: string; value?: unknown; short?: boolean};

export type PostAction = {
  id?: string;
  name?: string;
  type?: string;
  style?: string;
  data_source?: string;
  default_option?: string;
  cookie?: string;
  disabled?: boolean;
  options?: PostActionOption[];
};

export type PostActionOption = {text?: string; value?: string};
