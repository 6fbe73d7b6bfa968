import {Events} from '@/constants/events';
import {type ScreenName, Screens} from '@/constants/screens';
import {events} from '@/platform/events';
import type {FileInfo} from '@/types/file';

import {setCallback} from './callbacks';
import {navigateToScreen} from './navigate';
import type {DefaultImage, Opening, PropsOf} from './screen_props';

export function previewPdf(
  {id: fileId, post_id: postId, name: title}: Pick<FileInfo, 'id' | 'name' | 'post_id'>,
  filePath: string,
  onDismiss?: () => void,
): void {
  setCallback(Screens.PDF_VIEWER, onDismiss);
  openOverKeyboard(Screens.PDF_VIEWER, {title, allowPdfLinkNavigation: false, fileId, postId, filePath});
}

export function openUserProfile(props: PropsOf<typeof Screens.USER_PROFILE>): void {
  openOverKeyboard(Screens.USER_PROFILE, props);
}

export function openAppsForm(props: PropsOf<typeof Screens.APPS_FORM>): void {
  openOverKeyboard(Screens.APPS_FORM, props);
}

export function openEmojiPicker(onPick: (emojiName: string) => void, defaultImage: DefaultImage = {}): void {
  setCallback(Screens.EMOJI_PICKER, onPick);
  openOverKeyboard(Screens.EMOJI_PICKER, defaultImage);
}

export function openReactions(props: PropsOf<typeof Screens.REACTIONS>): void {
  openOverKeyboard(Screens.REACTIONS, props);
}

function openOverKeyboard<Screen extends ScreenName>(screen: Screen, ...props: Opening<Screen>) {
  events.emit(Events.BLUR_AND_DISMISS_KEYBOARD);
  navigateToScreen(screen, ...props);
}
