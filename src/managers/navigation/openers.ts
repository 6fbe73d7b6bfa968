import {Events} from '@/constants/events';
import {type ScreenName, Screens} from '@/constants/screens';
import {events} from '@/platform/events';
import type {FileInfo} from '@/types/file';

import {setCallback} from './callbacks';
import {navigateToScreen} from './navigate';

export type UserProfileProps = {
  userId: string;
  location: ScreenName;
  channelId?: string;
  userIconOverride?: string;
  usernameOverride?: string;
  manageMode?: boolean;
  canManageAndRemoveMembers?: boolean;
};

export type ReactionsProps = {postId: string; initialEmoji: string; location: ScreenName};

/** What stands for a thing that has no emoji. The picker offers it first, under the empty name. */
export type DefaultImage = {file?: FileInfo; imageUrl?: string};

export function previewPdf(file: {id?: string; name: string}, filePath: string, onDismiss?: () => void): void {
  setCallback(onDismiss);
  openOverKeyboard(Screens.PDF_VIEWER, {title: file.name, allowPdfLinkNavigation: false, fileId: file.id, filePath});
}

export function openUserProfile(props: UserProfileProps): void {
  openOverKeyboard(Screens.USER_PROFILE, props);
}

export function openAppsForm(form: object, context: object): void {
  openOverKeyboard(Screens.APPS_FORM, {form, context});
}

export function openEmojiPicker(onPick: (emojiName: string) => void, defaultImage: DefaultImage = {}): void {
  setCallback(onPick);
  openOverKeyboard(Screens.EMOJI_PICKER, defaultImage);
}

/** Shows who reacted to the post. */
export function openReactions(props: ReactionsProps): void {
  openOverKeyboard(Screens.REACTIONS, props);
}

function openOverKeyboard(screen: ScreenName, props: object) {
  events.emit(Events.BLUR_AND_DISMISS_KEYBOARD);
  navigateToScreen(screen, props);
}
