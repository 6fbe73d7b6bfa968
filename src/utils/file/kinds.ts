import {Files} from '@/constants/file';

import {fileFields, type AnyFile} from '../fields';
import {extractExtension, lookupMimeType, withoutParameters} from './mime';

const GENERAL_SUPPORTED_DOCS_FORMAT = [
  'application/json',
  'application/msword',
  'application/pdf',
  'application/rtf',
  'application/vnd.ms-excel',
  'application/vnd.ms-powerpoint',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  'application/x-x509-ca-cert',
  'application/xml',
  'text/csv',
  'text/plain',
];
const VIDEO_FORMATS = ['video/3gpp', 'video/x-matroska', 'video/mp4', 'video/webm', 'video/quicktime'];
const AUDIO_FORMATS = [
  'audio/mp4',
  'audio/mpeg',
  'audio/ogg',
  'audio/wav',
  'audio/webm',
  'audio/x-m4a',
  'audio/x-wav',
  'audio/3gpp',
];

const SVG = 'image/svg+xml';

/** What the app can draw. `Files.IMAGE_TYPES` differs on purpose: it chooses icons and filters searches. */
const DRAWABLE_EXTENSIONS = ['png', 'jpg', 'jpeg', 'bmp', 'tiff', 'svg', 'xcf', 'gif', 'webp'];

/** An extension that stands in several lists belongs to the first. */
const FAMILIES = [
  ['image', Files.IMAGE_TYPES],
  ['code', Files.CODE_TYPES],
  ['pdf', Files.PDF_TYPES],
  ['video', Files.VIDEO_TYPES],
  ['audio', Files.AUDIO_TYPES],
  ['spreadsheet', Files.SPREADSHEET_TYPES],
  ['text', Files.TEXT_TYPES],
  ['word', Files.WORD_TYPES],
  ['presentation', Files.PRESENTATION_TYPES],
  ['patch', Files.PATCH_TYPES],
  ['zip', Files.ZIP_TYPES],
] as const;

export type FileType = (typeof FAMILIES)[number][0] | 'other';

export const FileFilters = {
  ALL: 'ALL',
  DOCUMENTS: 'DOCUMENTS',
  SPREADSHEETS: 'SPREADSHEETS',
  PRESENTATIONS: 'PRESENTATIONS',
  CODE: 'CODE',
  IMAGES: 'IMAGES',
  AUDIO: 'AUDIO',
  VIDEOS: 'VIDEOS',
} as const;

export type FileFilter = keyof typeof FileFilters;

const FILTER_EXTENSIONS: Record<FileFilter, readonly string[]> = {
  ALL: [],
  DOCUMENTS: Files.DOCUMENT_TYPES,
  SPREADSHEETS: Files.SPREADSHEET_TYPES,
  PRESENTATIONS: Files.PRESENTATION_TYPES,
  CODE: Files.CODE_TYPES,
  IMAGES: Files.IMAGE_TYPES,
  AUDIO: Files.AUDIO_TYPES,
  VIDEOS: Files.VIDEO_TYPES,
};

export const isGif = (file?: AnyFile) => mimeTypeOf(file) === 'image/gif';
/** Either sign is enough, because the sender chooses both. */
export const isSvg = (file?: AnyFile) => mimeTypeOf(file) === SVG || extractExtension(file?.name ?? '') === 'svg';
export const isPdf = (file?: AnyFile) => mimeTypeOf(file) === 'application/pdf';
export const isVideo = (file?: AnyFile) => VIDEO_FORMATS.includes(mimeTypeOf(file));
export const isAudio = (file?: AnyFile) => AUDIO_FORMATS.includes(mimeTypeOf(file));
export const isDocument = (file?: AnyFile) => GENERAL_SUPPORTED_DOCS_FORMAT.includes(mimeTypeOf(file));

export function isImage(file?: AnyFile): boolean {
  if (!file || isGif(file)) {
    return Boolean(file);
  }
  const extension = extractExtension(file.extension || file.name);
  const mimeType = fileFields(file).mimeType || lookupMimeType(extension);
  return DRAWABLE_EXTENSIONS.includes(extension) && mimeType.startsWith('image/');
}

/** The family that chooses a file's icon. */
export function getFileType(file?: {extension?: string}): FileType {
  const extension = file?.extension?.toLowerCase();
  return FAMILIES.find(([, extensions]) => extensions.some((known) => known === extension))?.[0] ?? 'other';
}

/** The search terms that keep only the files of a kind. */
export function filterFileExtensions(filter: FileFilter = FileFilters.ALL): string {
  return FILTER_EXTENSIONS[filter].map((extension) => `ext:${extension}`).join(' ');
}

function mimeTypeOf(file?: AnyFile): string {
  return file ? withoutParameters(fileFields(file).mimeType) || lookupMimeType(file.name) : '';
}
