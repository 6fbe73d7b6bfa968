import {SNACK_BAR_TYPE, type SnackBarType} from '@/constants/snack_bar';
import {dismissBottomSheet} from '@/managers/navigation/sheet';
import {showSnackBar} from '@/managers/snack_bar';
import {setClipboardText} from '@/platform/clipboard';
import {device} from '@/platform/device';
import {ANDROID_33} from '@/utils/device';
import {logDebug} from '@/utils/log';

// Both functions copy first and close the sheet afterwards: a browser allows copying only right at the press.

/** Shows the snack bar only where Android does not itself confirm that something was copied. */
export async function copyTextAndClose(text: string, barType?: SnackBarType): Promise<void> {
  await setClipboardText(text);
  await dismissBottomSheet();
  if (barType && device.apiLevel < ANDROID_33) {
    showSnackBar({barType});
  }
}

/** If there is no link, the user is told that copying has failed. */
export async function copyLinkAndClose(
  link: string | Promise<string> | undefined,
  close: () => Promise<unknown> = dismissBottomSheet,
): Promise<void> {
  const isCopied = await tryToCopy(link);
  await close();
  showSnackBar({barType: isCopied ? SNACK_BAR_TYPE.LINK_COPIED : SNACK_BAR_TYPE.LINK_COPY_FAILED});
}

export async function tryToCopy(text: string | Promise<string> | undefined): Promise<boolean> {
  if (!text) {
    return false;
  }
  try {
    await setClipboardText(text);
    return true;
  } catch (error) {
    logDebug('error on tryToCopy', error);
    return false;
  }
}
