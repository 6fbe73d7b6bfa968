import {clientOf, connect, start} from '../test_client';

const LINE_MS = 100;

test('a long line delivers later and in order, and nothing waits for what is still on its way', async () => {
  const server = await start({lineMs: LINE_MS});
  const bob = await connect(server, server.tokenFor('bob'));
  await bob.news();

  const begin = Date.now();
  const texts = Array.from({length: 50}, (_, index) => `${index} `.repeat(1 + 3000 * (index % 5)));
  texts.forEach((text) => server.as('alice').post('channel', text));
  const heard = await bob.news();
  await clientOf(server, 'alice')('GET /users/me');
  const took = Date.now() - begin;

  expect(heard.map(({data}) => JSON.parse(String(data.post)).message)).toEqual(texts);
  // The ping and the request go to and fro.
  expect(took).toBeGreaterThan(3.9 * LINE_MS);
  expect(took).toBeLessThan(texts.length * LINE_MS);
});

test('all connections share the width of a narrow line, and a short answer waits for no long one', async () => {
  const server = await start({lineKbit: 800});
  const {id} = server.addFile('film.mp4', Buffer.alloc(50_000));
  const ask = clientOf(server, 'alice');
  const ended: string[] = [];
  const begin = Date.now();
  const timed = (name: string, line: string) => ask(line).then(() => ended.push(name));
  await Promise.all([
    timed('a film', `GET /files/${id}`),
    timed('a film', `GET /files/${id}`),
    timed('me', 'GET /users/me'),
  ]);

  expect(ended).toEqual(['me', 'a film', 'a film']);
  // 100,000 bytes of 8 bits each take a second.
  expect(Date.now() - begin).toBeGreaterThan(990);
  expect(Date.now() - begin).toBeLessThan(1500);
});
