import {emptyServerDatabase, storeRows} from '@test/server_database';
import {act, renderHook} from '@testing-library/react-native';

import {QX_TABLES, SYSTEM_IDENTIFIERS} from '@/constants/database';
import {THEMES} from '@/constants/themes';
import type {Database} from '@/database/records/database';
import {testDevice} from '@/platform/testing';
import {useTheme} from '@/theme/provider';
import {EphemeralStore} from '@/utils/ephemeral_store';

import {ThemeProvider, updateThemeIfNeeded} from './theme_provider';

const {PREFERENCE, SYSTEM} = QX_TABLES.SERVER;
const [DENIM, ONYX] = [THEMES.denim, THEMES.onyx].map(({type}) => JSON.stringify({type}));

let database: Database;

const switchTeam = (value: string) =>
  storeRows(database.table(SYSTEM), {id: SYSTEM_IDENTIFIERS.CURRENT_TEAM_ID, value});
const choose = (team: string, value: string) =>
  storeRows(database.table(PREFERENCE), {id: team, category: 'theme', name: team, value});

async function provided() {
  const {result} = renderHook(useTheme, {
    wrapper: ({children}) => <ThemeProvider database={database}>{children}</ThemeProvider>,
  });
  const first = result.current;
  await act(() => database.write([]));
  return {first, result};
}

beforeEach(async () => {
  testDevice.reset();
  database = await emptyServerDatabase();
  await choose('a', DENIM);
  await choose('b', ONYX);
  await choose('broken', '{');
});

test.each([
  {name: 'its own theme', team: 'b', theme: THEMES.onyx},
  {name: 'the first theme when it has none', team: 'c', theme: THEMES.denim},
  {name: 'the default for a text that is no theme', team: 'broken', theme: THEMES.vesk},
  {name: 'the default while there is no team', team: '', theme: THEMES.vesk},
])('a team gets $name, and the theme in force until that is known', async ({team, theme}) => {
  await switchTeam(team);
  EphemeralStore.setTheme(THEMES.indigo);
  const {first, result} = await provided();
  expect([first, result.current, EphemeralStore.getTheme()]).toEqual([THEMES.indigo, theme, theme]);
});

test('providers share one theme through quick changes, team switches and the dark mode', async () => {
  await switchTeam('a');
  const [one, other] = [await provided(), await provided()];
  await act(() => choose('a', ONYX));
  await act(() => choose('a', '{"linkColor":"#123456"}'));
  expect(one.result.current.linkColor).toBe('#123456');
  expect(other.result.current).toBe(one.result.current);

  await act(() => switchTeam('broken'));
  act(() => testDevice.facts.setColorScheme('dark'));
  expect(one.result.current).toBe(THEMES.veskDark);
});

test('an equal theme leaves the one in force, and so the styles made from it', () => {
  EphemeralStore.setTheme(THEMES.onyx);
  const copy = {...THEMES.onyx};
  updateThemeIfNeeded(copy);
  expect(EphemeralStore.getTheme()).toBe(THEMES.onyx);
});
