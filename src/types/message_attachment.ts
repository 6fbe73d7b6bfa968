/** An entry of a post's `props.attachments`, as `readAttachments` gives it. A text that is missing is empty. */
export type MessageAttachment = {
  /** What the post says where the rest cannot be shown. */
  fallback: string;
  color: string;
  pretext: string;
  author_name: string;
  author_link: string;
  author_icon: string;
  title: string;
  title_link: string;
  text: string;
  image_url: string;
  thumb_url: string;
  footer: string;
  footer_icon: string;
  fields: MessageAttachmentField[];
  actions: PostAction[];
};

export type MessageAttachmentField = {title: string; value: string; short: boolean};

/** A button, or a menu if `type` is "select". */
export type PostAction = {
  id: string;
  name: string;
  type: string;
  style: string;
  tooltip: string;
  data_source: string;
  default_option: string;
  cookie: string;
  disabled: boolean;
  options: Required<PostActionOption>[];
};

export type PostActionOption = {text?: string; value?: string};
