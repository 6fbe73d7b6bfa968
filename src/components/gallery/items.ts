import {fileDisplayUris} from '@/components/files/display_uri';
import type {FileInfo} from '@/types/file';
import type {GalleryItem} from '@/types/gallery';
import {isImage, isVideo} from '@/utils/file/kinds';
import {generateId} from '@/utils/ids';

export function fileToGalleryItem(
  file: FileInfo,
  authorId?: string,
  postProps?: Record<string, unknown>,
  lastPictureUpdate = 0,
  cacheKey = file.id ?? '',
): GalleryItem {
  const {name, extension, mime_type, width, height, size} = file;
  return {
    id: file.id || generateId('uid'),
    type: isVideo(file) ? 'video' : isImage(file) ? 'image' : 'file',
    uri: file.localPath || file.uri || '',
    name,
    extension,
    mime_type,
    width,
    height,
    size,
    authorId,
    postId: file.post_id,
    channelId: file.channel_id,
    postProps,
    lastPictureUpdate,
    cacheKey,
  };
}

export function galleryItemToFileInfo(item: GalleryItem): FileInfo {
  const {id, name, extension = '', mime_type, width, height, size = 0} = item;
  return {
    id,
    name,
    extension,
    mime_type,
    width,
    height,
    size,
    has_preview_image: Boolean(width),
    localPath: isAddress(item.uri) ? undefined : item.uri,
    post_id: item.postId,
    user_id: item.authorId,
  };
}

/** Every address that shows the item, the cheapest first. */
export function galleryItemUris(serverUrl: string, item: GalleryItem): string[] {
  if (isAddress(item.uri)) {
    return [item.uri];
  }
  return fileDisplayUris(serverUrl, {...galleryItemToFileInfo(item), id: isServerFile(item) ? item.id : undefined});
}

export function isServerFile({id, type}: GalleryItem): boolean {
  return type !== 'avatar' && !id.startsWith('uid');
}

function isAddress(uri: string) {
  return /^(https?|data|blob):/i.test(uri);
}
