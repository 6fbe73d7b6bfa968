import type {MimeDatabase} from 'mime-db';

const UNKNOWN_TYPE = 'application/octet-stream';

/** Who registered a type, from the least to the most trusted. */
const SOURCES = ['nginx', 'apache', undefined, 'iana'];

/** For these, the ranking below would choose types that our players do not accept. */
const PLAYABLE_TYPES = [
  ['mp4', 'video/mp4'],
  ['wav', 'audio/wav'],
] as const;

let typesByExtension: Map<string, string> | undefined;

/** The MIME type for a file name or a bare extension. */
export function lookupMimeType(fileName: string): string {
  return getTypesByExtension().get(extractExtension(fileName)) ?? UNKNOWN_TYPE;
}

/** None for the type of unknown files: "Dockerfile" must not become "Dockerfile.bin". */
export function getExtensionFromMime(type?: string): string | undefined {
  const name = withoutParameters(type).toLowerCase();
  return name === UNKNOWN_TYPE ? undefined : mimeTable()[name]?.extensions?.[0];
}

export function extractExtension(fileName: string): string {
  return fileName.slice(fileName.lastIndexOf('.') + 1).toLowerCase();
}

/** "text/plain" for "text/plain; charset=utf-8". */
export function withoutParameters(type = ''): string {
  return type.split(';')[0].trim();
}

/** Read on first use: the table is large, and start-up has no need of it. */
function mimeTable(): MimeDatabase {
  return require('mime-db');
}

function getTypesByExtension(): Map<string, string> {
  if (!typesByExtension) {
    typesByExtension = new Map();
    for (const [type, {extensions = []}] of Object.entries(mimeTable())) {
      for (const extension of extensions) {
        const earlier = typesByExtension.get(extension);
        typesByExtension.set(extension, earlier && keepsExtension(earlier, type) ? earlier : type);
      }
    }
    for (const [extension, type] of PLAYABLE_TYPES) {
      typesByExtension.set(extension, type);
    }
  }
  return typesByExtension;
}

function keepsExtension(earlier: string, later: string): boolean {
  const lead = trustIn(earlier) - trustIn(later);
  return earlier !== UNKNOWN_TYPE && (lead > 0 || (lead === 0 && earlier.startsWith('application/')));
}

function trustIn(type: string): number {
  return SOURCES.indexOf(mimeTable()[type].source);
}
