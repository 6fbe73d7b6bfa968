/** A server's settings by name. All values are texts, flags "true" or "false"; an older server lacks the newer ones. */
export type ClientConfig = Record<string, string | undefined>;

export type ClientLicense = Record<string, string | undefined>;
