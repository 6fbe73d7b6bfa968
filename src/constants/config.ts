/** Values in a server's configuration: of `CollapsedThreads`, and of its feature flag. */
export const Config = {
  ALWAYS_ON: 'always_on',
  DEFAULT_ON: 'default_on',
  DISABLED: 'disabled',
  TRUE: 'true',
} as const;
