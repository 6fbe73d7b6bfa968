/** The object type of the property fields that define session attributes. */
export const SESSION_ATTRIBUTES_OBJECT_TYPE = 'session';
export const SESSION_ATTRIBUTES_PLATFORM_MOBILE = 'mobile';
