import type {Page} from 'playwright-core';

import {button, startServer, visit} from './kit';

test('the list follows the server, and the user goes through channels, tabs and teams', async () => {
  const server = await startServer();
  const garden = server.addChannel({name: 'garden', display_name: 'Garden'});
  const team = server.addTeam({name: 'zoo', display_name: 'Zoo'});
  const lions = server.addChannel({name: 'lions', display_name: 'Lions', team_id: team.id});
  const page = await visit(server, {as: 'alice'});
  await button(page, 'Garden').waitFor();

  server.as('bob').post(garden.id, 'Look, @alice');
  server.as('bob').post(lions.id, 'Feeding time');
  await button(page, 'Garden, 1 new').click();
  await page.getByText('Look,').waitFor();
  await page.keyboard.press('Escape');
  await button(page, 'Garden').waitFor();

  await page.getByRole('tab', {name: 'Saved Messages'}).click();
  await page.getByRole('tab', {name: 'Saved Messages', selected: true}).waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('tab', {name: 'Home', selected: true}).waitFor();

  await button(page, 'Zoo, unread').click();
  await button(page, 'Lions, unread').waitFor();
  await page.getByTestId('channel_list_header.team_menu').click();
  await button(page, 'Leave team').click();
  await button(page, 'Leave').click();
  await button(page, 'Garden').waitFor();
  expect(await button(page, 'Zoo').count()).toBe(0);
});

/** The numbers of the rooms, in the order in which a screen reader comes to them. */
async function roomsAsRead(page: Page): Promise<number[]> {
  const session = await page.context().newCDPSession(page);
  const {nodes} = await session.send('Accessibility.getFullAXTree');
  const byId = new Map(nodes.map((node) => [node.nodeId, node]));
  const roomsIn = (id: string): number[] => {
    const {role, name, childIds = []} = byId.get(id) ?? {};
    const [, room] = (role?.value === 'button' && /^Room (\d+)$/.exec(name?.value)) || [];
    return room ? [Number(room)] : childIds.flatMap(roomsIn);
  };
  return roomsIn(nodes[0].nodeId);
}

test('of 2,000 channels only those near the view are drawn, and found in order by keys and screen readers', async () => {
  const server = await startServer();
  const last = server.addMany({channels: 2000}).at(-1);
  const page = await visit(server, {as: 'alice'});
  const list = page.getByTestId('channel_list.categories');
  await button(page, 'Room 5').waitFor();

  await list.hover();
  await page.mouse.wheel(0, 100_000);

  await button(page, `${last?.display_name}`).waitFor();
  expect(await list.getByRole('button').count()).toBeLessThan(100);

  const rooms = await roomsAsRead(page);
  expect(rooms.length).toBeGreaterThan(10);
  expect(rooms).toEqual(rooms.toSorted((a, b) => a - b));

  await button(page, 'Room 1990').focus();
  for (let number = 1989; number > 1970; number--) {
    await page.keyboard.press('Shift+Tab');
    expect(await page.locator(':focus').getAttribute('aria-label')).toBe(`Room ${number}`);
  }
});
