import {existsSync, readdirSync, readFileSync} from 'node:fs';
import {join} from 'node:path';

import {Screens} from '@/constants/screens';

import {getRouterPath} from './paths';

const SOURCES = join(__dirname, '../..');
const ROUTES = join(SOURCES, 'routes');
const OPENING = /\bnavigateTo(Settings|ChannelInfo)?Screen\(\s*Screens\.(\w+)/g;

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

const hasFile = (path: string) => ['.tsx', '/index.tsx'].some((ending) => existsSync(`${ROUTES}${path}${ending}`));

test('every screen has a file in routes/ at its own path, or among the pages of channel info or settings', () => {
  const groups = [Screens.CHANNEL_INFO, Screens.SETTINGS].map((group) => getRouterPath(group));
  const withoutFile = Object.values(Screens).filter(
    (screen) => ![getRouterPath(screen), ...groups.map((group) => `${group}/${screen}`)].some(hasFile),
  );
  // This name stands for the group of all sheets, and is never opened itself.
  expect(withoutFile.map((screen) => getRouterPath(screen))).toEqual([getRouterPath(Screens.BOTTOM_SHEET)]);
});

test('where the code opens a screen, there is its file in routes/', () => {
  const groups: Record<string, string> = {
    Settings: getRouterPath(Screens.SETTINGS),
    ChannelInfo: getRouterPath(Screens.CHANNEL_INFO),
  };
  const opened = readdirSync(SOURCES, {recursive: true, encoding: 'utf8'})
    .filter((file) => /\.tsx?$/.test(file))
    .flatMap((file) => [...readFileSync(join(SOURCES, file), 'utf8').matchAll(OPENING)])
    .map(([, group, name]) => {
      const screen = Screens[name as keyof typeof Screens];
      return group ? `${groups[group]}/${screen}` : getRouterPath(screen);
    });
  expect(opened.length).toBeGreaterThan(50);
  expect(opened.filter((path) => !hasFile(path))).toEqual([]);
});
