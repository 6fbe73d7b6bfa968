/** The object type of the property fields that define session attributes. */
export const SESSION_ATTRIBUTES_OBJECT_TYPE = 'session';
export const SESSION_ATTRIBUTES_PLATFORM_MOBILE = 'mobile';

/** The name of the wireless network, which Android tells only to apps that may know the precise location. */
export const SESSION_ATTRIBUTES_SSID_FIELD = 'ssid';
