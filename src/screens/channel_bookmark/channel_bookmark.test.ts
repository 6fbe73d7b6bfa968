import {once} from 'node:events';
import {createServer} from 'node:http';
import type {AddressInfo} from 'node:net';

import {canSave} from './draft';
import {resolveLink} from './resolve_link';

const LINK = {display_name: 'Docs', link_url: 'https://docs.example'};

test.each([
  {name: 'a new link', draft: LINK, expected: true},
  {name: 'a blank title', draft: {...LINK, display_name: ' '}, expected: false},
  {name: 'a file that is not uploaded', draft: {display_name: 'plan.pdf'}, expected: false},
  {name: 'no change', draft: {...LINK, emoji: ''}, original: LINK, expected: false},
  {name: 'another emoji', draft: {...LINK, emoji: 'tada'}, original: LINK, expected: true},
])('a bookmark with $name can be saved: $expected', ({draft, original, expected}) => {
  expect(canSave(draft, original)).toBe(expected);
});

describe('resolveLink', () => {
  const site = createServer(({url}, response) => {
    response.writeHead(url === '/old' ? 302 : 200, {Location: '/new', Connection: 'close'});
    response.end(url?.startsWith('/bare') ? '' : '<title>Handbook</title>');
  });
  beforeAll(() => once(site.listen(0, '127.0.0.1'), 'listening'));
  afterAll(() => once(site.close(), 'close'));

  test.each([
    {typed: '/view?id=42#top', stored: '/view?id=42#top', title: 'Handbook'},
    {typed: '/old?id=42', stored: '/new', title: 'Handbook'},
    {typed: '/bare', stored: '/bare'},
  ])('makes $stored of $typed', async ({typed, stored, title}) => {
    const host = `127.0.0.1:${(site.address() as AddressInfo).port}`;
    expect(await resolveLink(host + typed)).toMatchObject({
      link_url: `http://${host}${stored}`,
      display_name: title ?? host + typed,
    });
  });

  test('refuses an address at which nothing answers', async () => {
    expect(await resolveLink('127.0.0.1:1')).toBeUndefined();
  });
});
