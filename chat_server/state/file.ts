/*
 * Builds a file's record from its bytes and name, and stores both under one id.
 */
import {extname} from 'node:path';

import type {FileInfo} from '@/types/file';

import {mimeTypeOf} from '../http/reply';
import {measurePicture} from '../pictures/measure';
import {newId} from './ids';
import type {ChatState, StoredFile} from './state';

export function saveFile(
  state: ChatState,
  bytes: Buffer,
  fields: Partial<FileInfo> & {name: string},
): StoredFile['info'] {
  const {id = newId(), name} = fields;
  // 'Photo.PNG' gives 'png'.
  const extension = extname(name).slice(1).toLowerCase();
  const picture = measurePicture(bytes);
  const now = state.clock.now();
  // Given fields replace the derived ones, but id is set last, so that an explicit undefined
  // cannot wipe out the generated one.
  const info = {
    extension,
    size: bytes.length,
    mime_type: mimeTypeOf(extension),
    create_at: now,
    update_at: now,
    delete_at: 0,
    ...(picture && {width: picture.width, height: picture.height, has_preview_image: picture.mimeType !== 'image/gif'}),
    ...fields,
    id,
  };
  return state.files.save({id, info, bytes, publicKey: newId()}).info;
}
