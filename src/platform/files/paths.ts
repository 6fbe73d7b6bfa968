/** A path as drivers get it: plain text without "file://", doubled slashes or a slash at its end. */
export function plainPath(path: string): string {
  const segments = path.replace(/^file:\/\//, '').split('/');
  if (segments.includes('..')) {
    throw new Error('A file path must not lead out of its folder.');
  }
  return `/${segments.filter((segment) => segment && segment !== '.').join('/')}`;
}

/** Encodes more signs than `encodeURIComponent`. With one of them, Android's `MimeTypeMap` finds no extension. */
export function fileAddress(path: string): string {
  const escape = (sign: string) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`;
  const encode = (segment: string) => encodeURIComponent(segment).replace(/[!'*~]/g, escape);
  return `file://${plainPath(path).split('/').map(encode).join('/')}`;
}

export function folderOf(path: string): string {
  return path.slice(0, path.lastIndexOf('/'));
}

export function nameOf(path: string): string {
  return path.slice(path.lastIndexOf('/') + 1);
}

/** Whether the text names one of the app's files, as opposed to an address such as "content://" or "blob:". */
export function isPath(uri: string): boolean {
  return uri.startsWith('/') || uri.startsWith('file://');
}
