import {button, startServer, visit} from './kit';

test('a followed thread is found by its news, far down the list, by its hashtag and by a typed word', async () => {
  const server = await startServer();
  const [alice, bob] = [server.as('alice'), server.as('bob')];
  const roots = Array.from({length: 65}, (_, number) => {
    const root = bob.post('channel', number === 0 ? 'Plan the #launch' : `Topic ${number}.`);
    alice.reply(root.id, `Answer ${number}.`);
    return root;
  });
  const page = await visit(server, {as: 'alice'});
  const threads = page.getByTestId('global_threads.screen');

  await page.getByText('Threads', {exact: true}).click();
  await threads.getByText('Topic 64.').hover();
  while (!(await threads.getByText("That's the end of the list!").isVisible())) {
    await page.mouse.wheel(0, 2000);
  }
  await threads.getByText('Plan the #launch').waitFor();

  bob.reply(roots[0].id, 'Friday?');
  await page.getByRole('tab', {name: 'All Your Threads'}).click();
  await threads.getByRole('article').first().getByText('1 new reply').waitFor();
  await page.getByRole('tab', {name: 'Unreads'}).click();
  await threads.getByText('Plan the #launch').click({delay: 700});
  await button(page, 'Mark as Read').click();
  await threads.getByText('No unread threads').waitFor();

  await page.getByRole('tab', {name: 'All Your Threads'}).click();
  await threads.getByText('Plan the #launch').click();
  await page.getByTestId('thread.screen').getByText('#launch').click();
  const search = page.getByTestId('search_messages.screen');
  await search.getByText('1 search result').waitFor();
  expect(await search.getByRole('searchbox').inputValue()).toBe('#launch');

  // The hashtag must not return when the user comes back from a result.
  await search.getByRole('searchbox').fill('friday');
  await page.keyboard.press('Enter');
  await search.getByText('Friday?').click();
  await page.getByText('Answer 0.').waitFor();
  await page.keyboard.press('Escape');
  await button(page, 'Clear search').click({trial: true});
  expect(await search.getByRole('searchbox').inputValue()).toBe('friday');

  await page.getByRole('tab', {name: 'Home'}).click();
  await page.getByRole('tab', {name: 'Search'}).click();
  await page.keyboard.type('64');
  await page.keyboard.press('Enter');
  await search.getByText('Topic 64.').waitFor();

  await button(page, 'Clear search').click();
  await search.getByText('#launch').click();
  await search.getByText('Plan the').waitFor();
});
