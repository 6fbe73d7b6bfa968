/** Rows of the app database's global table, each of which records that a one-time hint was seen. */
export const Tutorial = {
  MULTI_SERVER: 'multiServerTutorial',
  PROFILE_LONG_PRESS: 'profileLongPressTutorial',
  EMOJI_SKIN_SELECTOR: 'emojiSkinSelectorTutorial',
  DRAFTS: 'draftsTutorial',
  SCHEDULED_POST: 'scheduledPostTutorial',
  SCHEDULED_POSTS_LIST: 'scheduledPostsListTutorial',
} as const;
