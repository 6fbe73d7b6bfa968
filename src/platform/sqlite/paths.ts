/** The path of a database that has no file and ends with its driver. Each opening makes a new one. */
export const IN_MEMORY = ':memory:';

/** The database's own file comes last: a log left beside a new file of that name would spoil it. */
export const FILE_ENDINGS = ['-wal', '-shm', '-journal', ''];
