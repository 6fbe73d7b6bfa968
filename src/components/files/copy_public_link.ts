import {fetchPublicLink} from '@/actions/remote/file';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {showSnackBar} from '@/managers/snack_bar';

import {tryToCopy} from '../bottom_sheet/copy';

export async function copyPublicLink(serverUrl: string, fileId: string): Promise<void> {
  const answer = await fetchPublicLink(serverUrl, fileId);
  const isCopied = !('error' in answer) && (await tryToCopy(answer.link));
  showSnackBar({barType: isCopied ? SNACK_BAR_TYPE.LINK_COPIED : SNACK_BAR_TYPE.LINK_COPY_FAILED});
}
