import {logError} from '@/utils/log';

import type {PastedFiles} from '.';
import {files} from '../files';
import type {PickedFile} from '../pickers';

const FOLDER = 'qxPasteInput';

/** Copies what the browser's clipboard handed over, since a draft's files must outlive the page. */
export async function keepPastedFiles(pasted: File[]): Promise<PastedFiles> {
  const results = await Promise.all(pasted.map(keep));
  const kept = results.filter((file) => file !== undefined);
  return {failed: kept.length < pasted.length, files: kept};
}

async function keep(file: File): Promise<PickedFile | undefined> {
  const address = URL.createObjectURL(file);
  try {
    const uri = await files.keepCopy(address, file.name, `${files.cacheDir}/${FOLDER}`);
    return {uri, fileName: file.name, fileSize: file.size, type: file.type || undefined};
  } catch (error) {
    logError('Could not keep a pasted file', error);
    return undefined;
  } finally {
    URL.revokeObjectURL(address);
  }
}
