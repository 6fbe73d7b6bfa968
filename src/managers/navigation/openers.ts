import {Events} from '@/constants/events';
import {type ScreenName, Screens} from '@/constants/screens';
import {events} from '@/platform/events';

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

function openOverKeyboard(screen: ScreenName, props: object) {
  events.emit(Events.BLUR_AND_DISMISS_KEYBOARD);
  navigateToScreen(screen, props);
}
