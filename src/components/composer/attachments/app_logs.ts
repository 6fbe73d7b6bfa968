import {documents} from '@/platform/documents';
import {folderOf} from '@/platform/files';
import {logFile} from '@/platform/logs';
import type {FileInfo} from '@/types/file';
import {deleteFile} from '@/utils/file/cache';
import {keepPickedFiles} from '@/utils/file/picked';

/** The app's log files as one archive that is ready for its upload; nothing when there are none. Throws on failure. */
export async function packAppLogs(serverUrl: string): Promise<FileInfo | undefined> {
  const paths = await logFile.paths();
  if (paths.length === 0) {
    return undefined;
  }
  const uri = await documents.createZipFile(paths);
  if (!uri) {
    throw new Error('createZipFile returned empty path');
  }
  // The server takes a file's name from its path, so the archive is copied under the name that it is to have.
  const [archive] = await keepPickedFiles(serverUrl, [
    {uri, fileName: `app-logs-${Date.now()}.zip`, type: 'application/zip'},
  ]);
  deleteFile(folderOf(uri));
  if (!archive) {
    throw new Error('Zip file does not exist after creation');
  }
  return archive;
}
