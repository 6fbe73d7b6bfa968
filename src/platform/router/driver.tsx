import {App} from 'expo-router/build/qualified-entry';

import type {RouterDriver} from '.';
import {hooks} from './expo_router';

export const driver: RouterDriver = {
  ...hooks,
  RouterRoot: App,
  screensSlide: true,
  usePageTitle: () => {},
  usePageCount: () => {},
  layBeside: () => undefined,
};
