// The parts of expo-sqlite's own SQLite that `browser_thread.ts` uses. The package describes them for itself only.

declare module 'expo-sqlite/web/wa-sqlite/wa-sqlite' {
  export default function loadModule(options: {locateFile: () => string} | {wasmBinary: ArrayBuffer}): Promise<object>;
}

declare module 'expo-sqlite/web/wa-sqlite/wa-sqlite.wasm' {
  const address: string;
  export default address;
}

declare module 'expo-sqlite/web/wa-sqlite/AccessHandlePoolVFS' {
  /** Files under names of their own, so that SQLite can open one without waiting. */
  export class AccessHandlePoolVFS {
    constructor(folder: string, module: object);
    isReady(): Promise<boolean>;
    close(): Promise<void>;
    getSize(): number;
    getCapacity(): number;
    addCapacity(places: number): Promise<number>;
    jDelete(name: string, unused: number): number;
    jWrite(file: number, data: Uint8Array, offset: number): number;
  }
}

declare module 'expo-sqlite/web/wa-sqlite/MemoryVFS' {
  export class MemoryVFS {
    static create(name: string, module: object): Promise<MemoryVFS>;
  }
}

declare module 'expo-sqlite/web/wa-sqlite/sqlite-api' {
  type Value = string | number | null;

  export const SQLITE_FULL: number;
  export const SQLITE_INTEGER: number;
  export const SQLITE_IOERR: number;
  export const SQLITE_OK: number;
  export const SQLITE_ROW: number;
  export class SQLiteError extends Error {
    code: number;
  }
  export function Factory(module: object): SQLiteAPI;

  /** Databases and statements are addresses in its memory. */
  export interface SQLiteAPI {
    vfs_register(files: object, isDefault: boolean): void;
    /** Without flags, it makes a missing file. */
    open_v2(name: string, flags: number, files: string): Promise<number>;
    close(database: number): Promise<number>;
    get_autocommit(database: number): number;
    statements(database: number, text: string, options: {unscoped: boolean}): AsyncGenerator<number, number>;
    finalize(statement: number): Promise<number>;
    reset(statement: number): Promise<number>;
    step(statement: number): Promise<number>;
    bind(statement: number, place: number, value: Value | bigint): number;
    column(statement: number, column: number): Value;
    column_int_safe(statement: number, column: number): number;
    column_type(statement: number, column: number): number;
  }
}

/** Only threads have this method. */
interface FileSystemFileHandle {
  createSyncAccessHandle(): Promise<{write(bytes: Uint8Array): number; close(): void}>;
}
