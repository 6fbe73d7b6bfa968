import {
  HOME_TAB_SCREENS,
  MODAL_SCREENS,
  type ScreenName,
  Screens,
  SCREENS_AS_BOTTOM_SHEET,
  UNAUTHENTICATED_SCREENS,
} from '@/constants/screens';

/** The pages inside channel info and settings have no path of their own here: they are opened under their group. */
export function getRouterPath(screen: ScreenName, options?: {isModal?: boolean}): string {
  return `${groupOf(screen, options?.isModal)}/${screen}`;
}

function groupOf(screen: ScreenName, isModal?: boolean) {
  if (UNAUTHENTICATED_SCREENS.has(screen)) {
    return isModal ? '/(modals)/(add-server)' : '/(unauthenticated)';
  }
  if (HOME_TAB_SCREENS.has(screen)) {
    return '/(authenticated)/(home)';
  }
  if (SCREENS_AS_BOTTOM_SHEET.has(screen)) {
    return '/(bottom_sheet)';
  }
  return MODAL_SCREENS.has(screen) || screen === Screens.APPS_FORM ? '/(modals)' : '/(authenticated)';
}
