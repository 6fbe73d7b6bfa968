import {callApp} from '@test/browser/app';
import {DESK, TABLET} from '@test/browser/browser';
import {eventually} from '@test/eventually';
import type {CDPSession} from 'playwright-core';

import {button, composerOf, startServer, visit, write} from './kit';

/** What Chromium gives a screen reader: each thing that is not hidden, with its role, name and states. */
async function readTree(session: CDPSession) {
  const {nodes} = await session.send('Accessibility.getFullAXTree');
  const byId = new Map(nodes.map((node) => [node.nodeId, node]));
  const regionOf = (id?: string): string | undefined => {
    const node = id === undefined ? undefined : byId.get(id);
    return node && (node.role?.value === 'log' ? 'log' : regionOf(node.parentId));
  };
  return nodes
    .filter(({ignored}) => !ignored)
    .map(({nodeId, role, name, properties = []}) => ({
      role: String(role?.value),
      name: String(name?.value ?? ''),
      isPressed: properties.some((property) => property.name === 'pressed' && property.value.value === 'true'),
      isSpoken: regionOf(nodeId) !== undefined,
    }));
}

test('a screen reader tells who writes what, what an action has done, whose reaction it is, and that the line is lost', async () => {
  const server = await startServer();
  const bob = server.as('bob');
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await page.getByTestId('channel.post_list.flat_list').waitFor();
  const session = await page.context().newCDPSession(page);

  const hears = (text: string) =>
    eventually(
      async () => {
        const spoken = (await readTree(session)).filter(({role, isSpoken}) => isSpoken && role === 'StaticText');
        expect(spoken.map(({name}) => name)).toContain(text);
      },
      {pauseMs: 100, times: 100},
    );
  const finds = (role: string, name: RegExp, state = {}) =>
    eventually(
      async () => {
        const ofRole = (await readTree(session)).filter((node) => node.role === role);
        expect(ofRole).toContainEqual(expect.objectContaining({name: expect.stringMatching(name), ...state}));
      },
      {pauseMs: 100, times: 100},
    );

  const question = bob.post('channel', '**Lunch** at noon?');
  await hears('Bob Baker: Lunch at noon?');
  await finds('article', /^Bob Baker, \d+:\d+ [AP]M, Lunch at noon\?$/);
  await finds('button', /^Message options$/);

  bob.post('channel', 'Or later');
  await hears('Bob Baker: Or later');
  await finds('article', /^Bob Baker, .*, Or later$/);
  await button(page, 'Message options').last().press('Enter');
  await button(page, 'Copy Link').press('Enter');
  await hears('Link copied to clipboard');

  server.answerWith(500, /^POST \/api\/v4\/posts$/, {times: 1});
  await write(page, 'Gladly');
  await hears('Message not sent: Gladly');
  await finds('article', /^Alice Archer, .*, Gladly, Message not sent$/);

  bob.react(question.id, 'pizza');
  await finds('button', /^pizza, 1 reaction$/, {isPressed: false});
  await page.getByRole('button', {name: 'pizza, 1 reaction'}).click();
  await finds('button', /^pizza, 2 reactions$/, {isPressed: true});

  await server.stop();
  await hears('The server is not reachable');
  await server.start();
  await hears('Connection restored');
});

test('a dialog is called like the page that it shows', async () => {
  const page = await visit(await startServer(), {as: 'alice', size: TABLET});
  const dialog = (name: string) => page.getByRole('dialog', {name, exact: true});
  await callApp(page, 'open', '(settings)');
  await dialog('Settings').getByRole('button', {name: 'Display'}).click();
  await button(page, 'Back').and(dialog('Display').getByRole('button')).click();
  await dialog('Settings').waitFor();
});

test('the sheet of a person has their name as soon as the focus enters it', async () => {
  const server = await startServer();
  server.as('bob').post('channel', 'Tea?');
  const page = await visit(server, {as: 'alice', size: TABLET, in: 'channel'});
  // The composer takes the focus when the channel has opened, and would take the press with it.
  await composerOf(page).and(page.locator(':focus')).waitFor();
  await page.evaluate(() => {
    window.addEventListener('focusin', ({target}) => {
      const dialog = (target as Element).closest('[role="dialog"]');
      if (dialog) {
        document.body.dataset.entered ??= dialog.ariaLabel ?? '';
      }
    });
  });
  await page.getByRole('button', {name: 'Bob Baker', exact: true}).last().press('Enter');
  await page.locator('body[data-entered="Bob Baker"]').waitFor();
});

test('a dialog that opens before its translation has come is then called by that', async () => {
  const server = await startServer();
  server.user('alice').locale = 'vi';
  const page = await visit(server, {as: 'alice', size: TABLET});
  await page.goto(`${server.url}/share?text=Tea`);
  await page.getByRole('dialog', {name: 'Chia sẻ tới Tavrinelle', exact: true}).waitFor();
});

test('a screen reader can follow the focus into a conversation that opens', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await composerOf(page).and(page.locator(':focus')).waitFor();
  // A screen reader loses a focus that moves on from an element which has gone.
  await page.evaluate(() => {
    let last = document.activeElement;
    window.addEventListener('focusin', ({target}) => {
      document.body.dataset.cameFrom = last?.isConnected ? 'something there' : 'something gone';
      last = target as Element;
    });
  });
  await page.keyboard.press('Control+k');
  await page.keyboard.type('bob');
  await page.getByRole('option', {name: /Bob Baker/}).waitFor();
  await page.keyboard.press('Enter');
  await page.getByRole('textbox', {name: 'Write to Bob Baker'}).and(page.locator(':focus')).waitFor();
  expect(await page.locator('body').getAttribute('data-came-from')).toBe('something there');
});

test('a screen reader has time to hear that the chosen conversation is the open one', async () => {
  const page = await visit(await startServer(), {as: 'alice', size: DESK, in: 'channel'});
  const composer = composerOf(page).and(page.locator(':focus'));
  await composer.waitFor();
  await page.evaluate(() => {
    let last = 0;
    window.addEventListener('focusin', ({timeStamp}) => {
      document.body.dataset.heldFor = String(timeStamp - last);
      last = timeStamp;
    });
  });
  await page.keyboard.press('Control+k');
  await page.keyboard.type('Channel');
  await page.getByRole('option', {name: /^Channel/}).waitFor();
  await page.keyboard.press('Enter');
  await composer.waitFor();
  // The time for which something else had the focus before the composer.
  expect(Number(await page.locator('body').getAttribute('data-held-for'))).toBeGreaterThan(500);
});

test('a screen reader is told the title of each page that opens, while the focus stays on a control', async () => {
  const page = await visit(await startServer(), {as: 'alice', size: TABLET});
  await page.evaluate(() => {
    const titles = new Set<string>();
    setInterval(() => {
      const title = document.activeElement?.ariaActiveDescendantElement;
      const told = `${title?.textContent}${(title as HTMLElement)?.isContentEditable ? ', as if to write' : ''}`;
      document.body.dataset.titles = [...titles.add(told)].join(' ');
    }, 20);
  });
  const told = (titles: string) => page.locator(`body[data-titles$="${titles}"]`).waitFor();
  await composerOf(page).and(page.locator(':focus')).waitFor();
  await page.getByRole('tab', {name: 'Account'}).press('Enter');
  await told('Alice Archer');
  // The tabs come last in the page, so the next Tab would leave it.
  await page.getByTestId('account.screen').locator('button:focus').waitFor();

  await callApp(page, 'open', '(settings)');
  for (const title of ['Display', 'Timezone']) {
    await page.getByRole('button', {name: title}).press('Enter');
    await told(title);
    await button(page, 'Back').and(page.locator(':focus')).waitFor();
  }
  // A field must be told as one to write in, or the screen reader would take the letters as commands.
  await callApp(page, 'open', 'create_direct_message');
  await told('Create Direct Message, as if to write');
  await page.keyboard.press('Shift+Tab');
  await page.locator('button:focus').waitFor();
});
