import {defineMessages, type MessageDescriptor} from 'react-intl';

import {type MenuRules, offersFor, saveLocationOf} from '@/components/files/offers';
import type {FileRules} from '@/components/files/open_file';
import {galleryItemToFileInfo, isServerFile} from '@/components/gallery/items';
import type {GalleryItem} from '@/types/gallery';
import {isDocument, isPdf} from '@/utils/file/kinds';

export type FooterAction = 'copying' | 'downloading' | 'sharing';

const notes = defineMessages({
  blocked: {
    id: 'gallery.unsupported_and_blocked_download',
    defaultMessage: "Preview isn't supported for this file type, and downloads are disabled by your administrator.",
  },
  onlyPdf: {id: 'gallery.only_pdf', defaultMessage: 'Only PDF files are supported for secure file preview.'},
  unsupported: {
    id: 'gallery.unsupported',
    defaultMessage: "Preview isn't supported for this file type. Try downloading or sharing to open it in another app.",
  },
});

/** What the footer offers, from left to right. */
export function actionsFor(serverUrl: string, item: GalleryItem, rules: MenuRules): FooterAction[] {
  if (!isServerFile(item) && item.type !== 'avatar') {
    return [];
  }
  const {copyLink, download} = offersFor(serverUrl, galleryItemToFileInfo(item), rules);
  const offered = [
    copyLink && isServerFile(item) && 'copying',
    download && 'downloading',
    rules.canDownloadFiles && !rules.enableSecureFilePreview && 'sharing',
  ] as const;
  return offered.flatMap((action) => action || []);
}

/** Whether a file that the gallery cannot draw may be opened and, where that needs saying, why not. */
export function previewOf(
  serverUrl: string,
  item: GalleryItem,
  rules: FileRules,
): {canOpen: boolean; note?: MessageDescriptor} {
  const file = galleryItemToFileInfo(item);
  if (rules.enableSecureFilePreview) {
    return isPdf(file) ? {canOpen: true} : {canOpen: false, note: notes.onlyPdf};
  }
  if (isDocument(file)) {
    return {canOpen: rules.canDownloadFiles};
  }
  const canSave = rules.canDownloadFiles && saveLocationOf(serverUrl, file);
  return {canOpen: false, note: canSave ? notes.unsupported : notes.blocked};
}
