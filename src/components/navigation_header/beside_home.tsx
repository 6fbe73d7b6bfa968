import {type ReactNode, type RefObject, useLayoutEffect, useRef} from 'react';
import {StyleSheet, View} from 'react-native';

import {CLOSED_FROM_HOME, HOME_TAB_SCREENS, Screens, WIDE_CARDS} from '@/constants/screens';
import {dismissToStackRoot} from '@/managers/navigation/navigate';
import {NavigationStore, usePageOnTop} from '@/managers/navigation/store';
import {device, useIsDesk} from '@/platform/device';
import {layBeside} from '@/platform/router';
import {startDetached} from '@/utils/detached';

type Props = {route: {name: string}; children: ReactNode};

/** A card that opens over the home screen. On a desktop it lies beside the home screen, and a press there closes it. */
export function CardBesideHome({route, children}: Props) {
  const view = useRef<View>(null);
  // This does not depend on the window's size, because going from one return value to the other builds the card anew.
  const mayLieBeside = device.hasMouse() && !WIDE_CARDS.has(route.name);
  const isDesk = useIsDesk();
  useBesideHome(view, mayLieBeside && isDesk);
  return mayLieBeside ? (
    <View ref={view} style={styles.card}>
      {children}
    </View>
  ) : (
    children
  );
}

export function useBesideHome(view: RefObject<View | null>, isBeside: boolean): void {
  useLayoutEffect(() => (isBeside ? layBeside(view.current, returnToHome) : undefined), [view, isBeside]);
}

/** Whether the page in use lies beside the home, and so takes only a part of the window. */
export function useIsPageBesideHome(): boolean {
  const page = usePageOnTop() ?? '';
  const isModal = NavigationStore.isModalOpen() && !NavigationStore.isScreenInStack(Screens.CHANNEL_INFO);
  return useIsDesk() && !isModal && !HOME_TAB_SCREENS.has(page) && !WIDE_CARDS.has(page);
}

function returnToHome() {
  if (CLOSED_FROM_HOME.has(NavigationStore.getFocusedScreen())) {
    startDetached(dismissToStackRoot(), 'Returning to the home');
  }
}

const styles = StyleSheet.create({card: {flex: 1}});
