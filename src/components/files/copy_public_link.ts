import {orThrow} from '@/actions/frame';
import {fetchPublicLink} from '@/actions/remote/file';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {showSnackBar} from '@/managers/snack_bar';

import {tryToCopy} from '../bottom_sheet/copy';

export async function copyPublicLink(serverUrl: string, fileId: string): Promise<void> {
  const isCopied = await tryToCopy(publicLink(serverUrl, fileId));
  showSnackBar({barType: isCopied ? SNACK_BAR_TYPE.LINK_COPIED : SNACK_BAR_TYPE.LINK_COPY_FAILED});
}

/** Rejects when the file has no public link. */
export async function publicLink(serverUrl: string, fileId: string): Promise<string> {
  return orThrow(await fetchPublicLink(serverUrl, fileId)).link;
}
