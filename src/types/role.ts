/**
 * A role lists its permissions as plain texts, unchecked by the compiler.
 */
export type RawRole = {id: string; name: string; permissions: string[]};
