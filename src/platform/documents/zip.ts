import {uuidV4} from '@/platform/crypto';
import {files} from '@/platform/files';
import {nameOf} from '@/platform/files/paths';
import {logWarning} from '@/utils/log';

export async function createZipFile(paths: string[]): Promise<string> {
  try {
    const {zipSync} = await import('fflate');
    const entries = await Promise.all(paths.map(async (path) => [nameOf(path), await files.readBytes(path)] as const));
    const archive = `${files.cacheDir}/archives/${uuidV4()}/archive.zip`;
    await files.writeBytes(archive, zipSync(Object.fromEntries(entries)));
    return archive;
  } catch (error) {
    logWarning('The archive could not be made', error);
    return '';
  }
}
