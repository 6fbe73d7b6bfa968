import {SecurityManager} from '@/managers/security';
import type {FileInfo} from '@/types/file';
import {isCopyProtected} from '@/utils/copy_protection';
import {isImage, isSvg, isVideo} from '@/utils/file/kinds';

import type {FileRules} from './open_file';

export type MenuRules = FileRules & {publicLinkEnabled: boolean};

/** Where a download may be saved, if anywhere. A phone's photo library does not take SVG files. */
export function saveLocationOf(serverUrl: string, file: FileInfo) {
  const isPhoto = isImage(file) && !isSvg(file);
  const places = isPhoto || isVideo(file) ? (['CameraRoll', 'FilesApp'] as const) : (['FilesApp'] as const);
  return places.find((place) => SecurityManager.canSaveToLocation(serverUrl, place));
}

/** Under secure preview a file must not leave the app, neither as a copy nor by a link. */
export function offersFor(serverUrl: string, file: FileInfo, rules: MenuRules) {
  const mayLeave = !rules.enableSecureFilePreview;
  return {
    download: mayLeave && rules.canDownloadFiles && saveLocationOf(serverUrl, file) !== undefined,
    copyLink: mayLeave && rules.publicLinkEnabled && !isCopyProtected(),
  };
}
