export type RawCustomProfileField = {
  id: string;
  group_id: string;
  name: string;
  /** "text", "select", "multiselect"; any other is shown as text. */
  type: string;
  target_id: string;
  target_type: string;
  create_at: number;
  update_at: number;
  delete_at: number;
  attrs?: CustomProfileFieldAttrs;
};

export type CustomProfileFieldAttrs = {
  sort_order?: number;
  options?: {id: string; name: string}[];
  /** What a text is: an e-mail address, a URL, a phone number. */
  value_type?: string;
  /** Set when the value comes from the single sign-on provider. */
  saml?: string;
};

/** By field id. */
export type CustomProfileValues = Record<string, string | string[]>;
