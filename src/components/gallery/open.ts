import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {MESSAGE_TYPE, SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {showSnackBar} from '@/managers/snack_bar';
import {events} from '@/platform/events';
import type {GalleryItem} from '@/types/gallery';
import {EphemeralStore} from '@/utils/ephemeral_store';

export function openGalleryAtIndex(
  serverUrl: string,
  galleryIdentifier: string,
  initialIndex: number,
  items: readonly GalleryItem[],
  {hideActions = false} = {},
): void {
  const {id} = items[initialIndex];
  if (EphemeralStore.isFileRejected(serverUrl, id)) {
    const customMessage = EphemeralStore.getRejectionReason(serverUrl, id) || undefined;
    showSnackBar({barType: SNACK_BAR_TYPE.FILE_DOWNLOAD_REJECTED, type: MESSAGE_TYPE.ERROR, customMessage});
    return;
  }
  events.emit(Events.BLUR_AND_DISMISS_KEYBOARD);
  navigateToScreen(Screens.GALLERY, {galleryIdentifier, initialIndex, items, hideActions} satisfies PropsOf<
    typeof Screens.GALLERY
  >);
}
