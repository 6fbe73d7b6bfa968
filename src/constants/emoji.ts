/** Counts the different emoji under one post, not the people. */
export const MAX_ALLOWED_REACTIONS = 40;
export const SORT_BY_NAME = 'name';
export const EMOJIS_PER_PAGE = 90;
export const EMOJI_SIZE = 34;
export const EMOJI_ROW_MARGIN = 12;
export const EMOJIS_PER_ROW = 7;
export const EMOJIS_PER_ROW_TABLET = 9;

export const EMOJI_CATEGORY_ICONS = {
  recent: 'clock-outline',
  'smileys-emotion': 'emoticon-happy-outline',
  'people-body': 'account-outline',
  'animals-nature': 'leaf-outline',
  'food-drink': 'food-apple',
  'travel-places': 'airplane-variant',
  activities: 'basketball',
  objects: 'lightbulb-outline',
  symbols: 'heart-outline',
  flags: 'flag-outline',
  custom: 'emoticon-custom-outline',
} as const;

/** An emoji name between colons, at the start of the text. */
export const reEmoji = /^:([a-z0-9_\-+]+):\B/i;

/** An emoticon at the start of the text; the number of the group that matched tells which. */
export const reEmoticon =
  /^(?:(:-?\))|(;-?\))|(:o)|(:-o)|(:-?])|(:-?d)|(x-d)|(:-?p)|(:-?[[@])|(:-?\()|(:['’]-?\()|(:-?\/)|(:-?s)|(:-?\|)|(:-?\$)|(:-x)|(<3|&lt;3)|(<\/3|&lt;\/3)|(:[`'’]-?\(|:&#x27;\(|:&#39;\())(?=$|\s|[*_~?])/i;

/** The pause in typing after which the server is asked for its own emoji. */
export const CUSTOM_EMOJI_SEARCH_PAUSE_MS = 500;
