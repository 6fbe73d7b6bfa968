import {getAndroidId} from 'expo-application';
import {modelName, osVersion} from 'expo-device';
import {NavigationBar} from 'expo-navigation-bar';
import {lockAsync, OrientationLock, unlockAsync} from 'expo-screen-orientation';
import {setBackgroundColorAsync} from 'expo-system-ui';
import {Appearance, Dimensions, PixelRatio, Platform, StatusBar} from 'react-native';

import {createFact} from '@/platform/signal';
import {startDetached} from '@/utils/detached';

import type {ColorScheme, DeviceDriver} from '.';

const TABLET_SIDE = 600;
// The bars take a little of the screen; a window with less than this share of it is in split view.
const FULL_WINDOW_SHARE = 0.75;

function isLargeScreen() {
  const {width, height} = Dimensions.get('screen');
  return Math.min(width, height) >= TABLET_SIDE;
}

function isTablet() {
  const screen = Dimensions.get('screen');
  const window = Dimensions.get('window');
  return isLargeScreen() && window.width * window.height >= FULL_WINDOW_SHARE * screen.width * screen.height;
}

function readTextSize() {
  return PixelRatio.get() * PixelRatio.getFontScale();
}

const readColorScheme = (): ColorScheme => (Appearance.getColorScheme() === 'dark' ? 'dark' : 'light');

const tablet = createFact('tablet', isTablet());
const textSize = createFact('text size', readTextSize());
Dimensions.addEventListener('change', () => {
  tablet.set(isTablet());
  textSize.set(readTextSize());
});

const colorScheme = createFact('color scheme', readColorScheme());
Appearance.addChangeListener(() => colorScheme.set(readColorScheme()));

export const driver: DeviceDriver = {
  identity: {
    osName: 'Android',
    osVersion: osVersion ?? undefined,
    model: modelName ?? undefined,
    id: getAndroidId(),
    // True at every API level: both the generated project and the keyboard's library set the window up so.
    isEdgeToEdge: true,
    statusBarHeight: StatusBar.currentHeight ?? 0,
  },
  apiLevel: () => Number(Platform.Version),
  activityName: () => 'MainActivity',
  textScale: PixelRatio.getFontScale(),
  textSize,
  tablet,
  colorScheme,
  chrome: {
    lockPortrait() {
      // Tablets can be used in both orientations.
      if (!isLargeScreen()) {
        startDetached(lockAsync(OrientationLock.PORTRAIT_UP), 'Locking the orientation');
      }
    },
    unlockOrientation: () => startDetached(unlockAsync(), 'Unlocking the orientation'),
    setStatusBarHidden: (hidden) => StatusBar.setHidden(hidden, 'slide'),
    setNavigationBarColor(color, light) {
      // The bar is transparent, and shows the colour of the window behind it.
      startDetached(setBackgroundColorAsync(color), 'Colouring the navigation bar');
      NavigationBar.setStyle(light ? 'dark' : 'light');
    },
  },
};
