const [MAJOR_VERSION, MIN_VERSION, PATCH_VERSION] = [11, 7, 0];

export const SupportedServer = {
  /** Older servers cannot be used at all. */
  MIN_REQUIRED_VERSION: '9.11.0',
  /** The oldest server on which everything works. */
  FULL_VERSION: `${MAJOR_VERSION}.${MIN_VERSION}.${PATCH_VERSION}`,
  MAJOR_VERSION,
  MIN_VERSION,
  PATCH_VERSION,
} as const;
