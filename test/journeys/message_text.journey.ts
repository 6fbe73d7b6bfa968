import {callApp} from '@test/browser/app';
import {DESK} from '@test/browser/browser';
import {eventually} from '@test/eventually';

import {Screens} from '@/constants/screens';

import {button, shown, startServer, visit, write} from './kit';

const MESSAGE = 'See [the plan](https://plan.example) of @bob for $x^2$\n```js\nconst a = 1;\n2;\n3;\n4;\nlast();\n```';

test('the parts of a message take their own presses, by mouse and by keyboard', async () => {
  const server = await startServer();
  server.state.config.EnableInlineLatex = 'true';
  server.addPost({channel_id: 'channel', user_id: 'other', message: MESSAGE});
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await page.getByRole('img', {name: 'x^2'}).waitFor();
  // Exactly this is copied: no marks for the name's direction.
  await page.getByText('@Bob Baker', {exact: true}).waitFor();

  const link = page.getByRole('link', {name: 'the plan'});
  await link.click({delay: 800});
  await page.getByText('Copy URL').click();
  await page.getByText('Copy URL').waitFor({state: 'detached'});
  for (const follow of [() => link.press('Enter'), () => link.click({button: 'middle'})]) {
    const pagesBefore = page.context().pages().length;
    await Promise.all([page.context().waitForEvent('page'), follow()]);
    expect(page.context().pages()).toHaveLength(pagesBefore + 1);
    await page.bringToFront();
    // The link drops what follows sooner, as the second half of a double press.
    await page.waitForTimeout(800);
  }

  await page.getByTestId('markdown_code_block').click();
  await page.getByTestId('code.screen').getByText('last').waitFor();
});

test('a long message opens for a link in its hidden part that gets the focus', async () => {
  const server = await startServer();
  server.addPost({channel_id: 'channel', message: `${'Line\n'.repeat(80)}https://example.com/end`});
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await button(page, 'Show more').waitFor();
  await page.getByRole('link', {name: /end/}).focus();
  await button(page, 'Show less').waitFor();
});

test("a message's picture reaches the server without the reader's cookies, and is shown", async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice'});
  await page.context().addCookies([{name: 'session', value: 'secret', url: server.url}]);
  const paths = ['//api/v4/posts/post/reveal', '/%61pi/v4/posts/post/reveal', '/plugins/agents/ask'];
  const addresses = ['/favicon.ico', ...paths].map((path) => server.url + path);
  const images = Object.fromEntries(addresses.map((address) => [address, {width: 60, height: 60}]));
  const asked = paths.map((path) => page.waitForRequest(server.url + path));
  const message = addresses.map((address, index) => `![picture ${index}](${address})`).join(' ');
  server.addPost({channel_id: 'channel', user_id: 'other', message, metadata: {images}});
  await callApp(page, 'openChannel', 'channel');

  const headers = await Promise.all(asked.map(async (request) => (await request).allHeaders()));
  expect(headers.map(({cookie}) => cookie)).toEqual(paths.map(() => undefined));
  const width = () => page.evaluate('document.querySelector(\'[aria-label="picture 0"] img\')?.naturalWidth');
  await eventually(async () => expect(await width()).toBeGreaterThan(0));
});

test('a link that is held takes its press, though a message arrives and moves it', async () => {
  const server = await startServer();
  const bob = server.as('bob');
  bob.post('channel', `${'Agenda\n'.repeat(40)}[the plan](https://plan.example)`);
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await page.getByRole('link', {name: 'the plan'}).hover();

  await page.mouse.down();
  bob.post('channel', 'Seen it?');
  await page.getByText('Copy URL').waitFor();
  await page.getByText('Seen it?').waitFor();
});

test('a mouse selects a word, asks the browser for its menu and lets go, all without opening the thread', async () => {
  const server = await startServer();
  server.as('bob').post('channel', 'Lighthouse keepers');
  const page = await visit(server, {as: 'alice', in: 'channel'});
  const text = page.getByTestId('channel.screen').getByText('Lighthouse keepers');
  const onWord = {position: {x: 20, y: 10}};

  await text.dblclick(onWord);
  expect(await page.evaluate('getSelection().toString()')).toBe('Lighthouse');
  await text.click({...onWord, button: 'right'});
  await text.click({position: {x: 130, y: 10}});
  // There is nothing to wait for when something must not appear.
  await page.waitForTimeout(1000);
  expect(await page.getByRole('dialog').or(page.getByTestId('thread.screen')).count()).toBe(0);

  await text.click();
  await page.getByTestId('thread.screen').waitFor();
});

test('what is copied over several messages has its addresses, formulas, cells, numbers and code', async () => {
  const server = await startServer();
  server.state.config.EnableInlineLatex = 'true';
  const bob = server.as('bob');
  bob.post('channel', 'First [the plan](https://plan.example) for $x^2$');
  bob.post('channel', '```\nif (late) {\n  run();\n}\n```');
  bob.post('channel', '| Tea | 2 |\n|---|---|\n| Milk | 1 |\n\n1. Last\n\nReady?\n\nGo');
  const page = await visit(server, {as: 'alice', in: 'channel'});

  const copy = async (first: string, last: string) => {
    await page.getByText(first).hover({position: {x: 1, y: 10}});
    await page.mouse.down();
    await page.getByText(last, {exact: true}).hover({position: {x: 60, y: 10}});
    await page.mouse.up();
    await page.keyboard.press('Control+C');
  };
  const read = (type: string) =>
    page.evaluate<string>(`navigator.clipboard.read().then(async ([item]) => (await item.getType('${type}')).text())`);
  await copy('First', 'Last');
  expect(await read('text/plain')).toBe('First the plan for x^2\nif (late) {\n  run();\n}\nTea\t2\nMilk\t1\n1. Last');
  expect(await read('text/html')).toContain('<a href="https://plan.example/">the plan</a>');
  await copy('Ready?', 'Go');
  expect(await read('text/plain')).toBe('Ready?\nGo');

  await page.getByText('First').click({clickCount: 3, position: {x: 1, y: 10}});
  await page.keyboard.press('Control+C');
  expect(await read('text/plain')).toBe('First the plan for x^2');
});

test('the rows of an Arabic text begin at the right, with their marks', async () => {
  const server = await startServer();
  server.addPost({channel_id: 'channel', message: '- مرحبا\n\n> مرحبا\n\n- [ ] مرحبا'});
  const page = await visit(server, {as: 'alice', in: 'channel'});
  const words = shown(page, 'مرحبا');
  await words.first().waitFor();
  const distances = await words.evaluateAll((elements) =>
    elements.map((element) => {
      const letters = document.createRange();
      letters.selectNodeContents(element);
      return innerWidth - letters.getBoundingClientRect().right;
    }),
  );
  expect(distances).toHaveLength(3);
  expect(Math.max(...distances)).toBeLessThan(80);
});

test('an emoji has its colours, also where the system knows none', async () => {
  const server = await startServer();
  const page = await visit(server);
  const drawRed = `(() => {
    const context = document.createElement('canvas').getContext('2d');
    context.font = '20px OpenSans';
    context.fillText('❤️', 0, 20);
    const [red, green] = context.getImageData(10, 14, 1, 1).data;
    return red - green;
  })()`;
  await eventually(async () => expect(await page.evaluate(drawRed)).toBeGreaterThan(100), {pauseMs: 100, times: 100});

  const widthsOf = `['👩', '👩‍🚀', '🤷‍♂️', '❤️‍🔥'].map((text) => {
    const context = document.createElement('canvas').getContext('2d');
    context.font = '20px OpenSans';
    return context.measureText(text).width;
  })`;
  // Joined emoji are as wide as a single one.
  expect(new Set(await page.evaluate<number[]>(widthsOf)).size).toBe(1);
});

test('the picker offers no emoji that would show as an empty box or as two', async () => {
  const page = await visit(await startServer(), {as: 'alice', size: DESK});
  await callApp(page, 'open', Screens.EMOJI_PICKER);
  const cells = page.getByTestId('emoji_picker.sections').getByRole('button');
  await cells.nth(60).waitFor({state: 'attached'});
  const widths = () =>
    cells.evaluateAll((all) => {
      const widthOf = (cell: Element) => {
        const glyph = document.createRange();
        glyph.selectNodeContents(cell);
        return Math.round(glyph.getBoundingClientRect().width);
      };
      return [...new Set(all.map(widthOf))];
    });
  // The font may still be on its way.
  await eventually(async () => expect(await widths()).toHaveLength(1), {pauseMs: 100, times: 50});
});

test('messages change and go on where the browser translates the page', async () => {
  const server = await startServer();
  server.addAgent();
  const bob = server.as('bob');
  const {id} = bob.post('channel', 'Please *call* Linh :smile:');
  const page = await visit(server, {as: 'alice', translates: true, in: 'channel'});
  await page.locator('font', {hasText: 'Linh'}).first().waitFor();

  bob.edit(id, 'Please *call* Tom :smile:');
  await page.getByText('Tom').waitFor();
  bob.delete(id);
  await write(page, '@ai-bot write a report of 3 weeks');
  await page.getByText('1 reply').click();
  await shown(page, 'Week 3').waitFor();
  expect(await page.getByText(/Tom|Linh/).count()).toBe(0);
});
