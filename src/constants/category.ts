export const CHANNELS_CATEGORY = 'channels';
export const DMS_CATEGORY = 'direct_messages';
export const FAVORITES_CATEGORY = 'favorites';

/** Begins the ids of the categories that an administrator assigns, and of their channel links. Both are made here. */
export const MANAGED_LOCAL_CATEGORY_PREFIX = 'qx_managed:';
/** The property group, and its field, in which the server keeps the assigned category of each channel. */
export const MANAGED_CHANNEL_CATEGORIES_GROUP = 'managed_channel_categories';
export const MANAGED_CHANNEL_CATEGORIES_FIELD = 'category_name';
