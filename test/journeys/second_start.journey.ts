import {startServer, stored, visit} from './kit';

test('a second start shows the last channel without the server, and draws few of the channels that it covers', async () => {
  const server = await startServer();
  const [room] = server.addMany({channels: 300, postsPerChannel: 1});
  const page = await visit(server, {as: 'alice', in: room.id});
  const message = page.getByText('Number 1', {exact: true});
  await message.waitFor();
  // The app stores which channel is open a moment after it shows.
  await stored(page, `"channel_id":"${room.id}"`);

  server.stall();
  await page.reload();
  await message.waitFor();

  const rows = page.getByTestId(/^channel_list\.channel_item\./);
  await rows.first().waitFor({state: 'attached'});
  expect(await rows.count()).toBeLessThan(100);
});
