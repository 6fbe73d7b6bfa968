export const SupportedServer = {
  /** Older servers cannot be used at all. */
  MIN_REQUIRED_VERSION: '9.11.0',
  /** The oldest server on which everything works. */
  MAJOR_VERSION: 11,
  MIN_VERSION: 7,
  PATCH_VERSION: 0,
} as const;
