import {existsSync} from 'node:fs';
import {join} from 'node:path';

import {Screens} from '@/constants/screens';

import {getRouterPath} from './paths';

const ROUTES = join(__dirname, '../../routes');

test.each([
  ['login', {}, '/(unauthenticated)/login'],
  ['login', {isModal: true}, '/(modals)/(add-server)/login'],
  ['search', {}, '/(authenticated)/(home)/search'],
  ['post_options', {}, '/(bottom_sheet)/post_options'],
  ['(settings)', {}, '/(modals)/(settings)'],
  ['apps_form', {}, '/(modals)/apps_form'],
  ['channel', {}, '/(authenticated)/channel'],
] as const)('%s with %j has the path %s', (screen, options, path) => {
  expect(getRouterPath(screen, options)).toBe(path);
});

test('every screen has a route, by its own path or as a page of channel info or settings', () => {
  const groups = [Screens.CHANNEL_INFO, Screens.SETTINGS].map((group) => getRouterPath(group));
  const withoutRoute = Object.values(Screens).filter((screen) => {
    const paths = [getRouterPath(screen), ...groups.map((group) => `${group}/${screen}`)];
    return !paths.some((path) => existsSync(`${ROUTES}${path}.tsx`) || existsSync(`${ROUTES}${path}/index.tsx`));
  });
  // That one names the group of all sheets, and is never opened.
  expect(withoutRoute).toEqual([Screens.BOTTOM_SHEET]);
});
