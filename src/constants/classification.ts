// Classification levels are property fields and values of the server, shown as banners.
export const CLASSIFICATIONS_GROUP_NAME = 'access_control';
export const CLASSIFICATIONS_FIELD_TARGET_TYPE = 'system';
export const CLASSIFICATIONS_FIELD_TARGET_ID = '';
export const CLASSIFICATIONS_FIELD_NAME = 'classification';
export const CLASSIFICATIONS_SYSTEM_OBJECT_TYPE = 'system';
export const CLASSIFICATIONS_SYSTEM_VALUE_TARGET_ID = 'system';
export const CLASSIFICATIONS_CHANNEL_OBJECT_TYPE = 'channel';

// Entries of a field's `attrs.actions`. Only the first one shows a banner here.
export const DISPLAY_BANNER_TOP = 'display_banner_top';

export const CLASSIFICATION_BANNER_CACHE_TTL = 3_600_000;
