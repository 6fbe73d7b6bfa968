/**
 * All formats of interactive messages are translated into this tree. An empty string or `false` is the same as none.
 */
export type QxBlock =
  | QxText
  | QxDivider
  | QxButton
  | QxStaticSelect
  | QxImage
  | QxColumn
  | QxColumnSet
  | QxContainer
  | QxCollapsible;

export type QxBlockType = QxBlock['type'];

export const TEXT_SIZES = ['small', 'default'] as const;
export const BUTTON_STYLES = ['default', 'primary', 'danger', 'good', 'success', 'warning'] as const;
export const IMAGE_SIZES = ['auto', 'xsmall', 'small', 'medium', 'large', 'stretch'] as const;
export const IMAGE_STYLES = ['default', 'person'] as const;
export const ALIGNMENTS = ['left', 'center', 'right'] as const;
export const COLUMN_WIDTHS = ['auto', 'stretch'] as const;
export const GAPS = ['none', 'small', 'medium', 'large', 'xlarge'] as const;
export const FLOWS = ['horizontal', 'vertical'] as const;
export const BACKGROUNDS = ['none', 'gray'] as const;
export const MAX_HEIGHTS = ['none', 'small', 'medium', 'large'] as const;

type QxGap = (typeof GAPS)[number];
export type QxOption = {text: string; value: string};

export type QxText = {type: 'text'; text: string; is_subtle?: boolean; size?: (typeof TEXT_SIZES)[number]};

type QxDivider = {type: 'divider'};

type Control = {action_id: string; disabled?: boolean; query?: Record<string, string>; cookie?: string};

/** `style` is one of `BUTTON_STYLES` or a hex colour. */
export type QxButton = Control & {type: 'button'; text: string; style?: string; tooltip?: string};

export type QxStaticSelect = Control & {
  type: 'static_select';
  placeholder: string;
  options?: QxOption[];
  initial_option?: string;
  /** With "users" or "channels", the menu offers those instead of `options`. */
  data_source?: string;
};

export type QxImage = {
  type: 'image';
  url: string;
  alt_text: string;
  title?: string;
  size?: (typeof IMAGE_SIZES)[number];
  max_width?: number;
  max_height?: number;
  image_style?: (typeof IMAGE_STYLES)[number];
  horizontal_alignment?: (typeof ALIGNMENTS)[number];
  /** Leaves no frame if it cannot be shown, like the small pictures of an attachment. */
  is_ornament?: boolean;
};

/** Drawn only inside a column set. */
export type QxColumn = {type: 'column'; items: QxBlock[]; width?: (typeof COLUMN_WIDTHS)[number]; gap?: QxGap};

export type QxColumnSet = {type: 'column_set'; columns: QxColumn[]; gap?: QxGap};

export type QxContainer = {
  type: 'container';
  content: QxBlock[];
  border?: boolean;
  /** The name of a status colour, or a colour. */
  accent_color?: string;
  flow?: (typeof FLOWS)[number];
  gap?: QxGap;
  background?: (typeof BACKGROUNDS)[number];
  max_height?: (typeof MAX_HEIGHTS)[number];
};

type QxCollapsible = {type: 'collapsible'; header: QxBlock[]; content: QxBlock[]; collapsed?: boolean};

export function parseQxButtonStyle(style: string): string | undefined {
  return isQxButtonSemanticStyle(style) || isQxButtonHexColor(style) ? style : undefined;
}

function isQxButtonSemanticStyle(style: string): boolean {
  return BUTTON_STYLES.some((name) => name === style);
}

export function isQxButtonHexColor(style: string): boolean {
  return /^#([0-9a-f]{3}){1,2}$/i.test(style);
}

export function isColumn(block: QxBlock | undefined): block is QxColumn {
  return block?.type === 'column';
}
