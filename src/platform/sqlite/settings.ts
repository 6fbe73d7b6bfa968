/** Deleted messages are overwritten. Otherwise their text would stay in the file, for whoever gets hold of it. */
export const FILE_SETTINGS = [
  'journal_mode = WAL',
  'synchronous = NORMAL',
  'cache_size = -16000',
  'secure_delete = ON',
];

export const MAX_IDLE_STATEMENTS = 200;
