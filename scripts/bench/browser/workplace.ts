import {type ChatServer, startChatServer} from '@chat_server/server';
import {presentPost} from '@chat_server/state/post_view';
import {callApp, pageSource, signIn} from '@test/browser/app';
import {openBrowser} from '@test/browser/browser';
import type {Page} from 'playwright-core';

import type {RawChannel} from '@/types/channel';

const POSTS_A_WRITE = 5000;

type Amounts = {channels: number; posts: number; prepare?: (server: ChatServer) => void};

export type Workplace = Awaited<ReturnType<typeof openWorkplace>>;

/** Starts a server with these amounts, and a browser in which alice has all posts of the first channel stored. */
export async function openWorkplace({prepare, ...amounts}: Amounts) {
  const server = await startChatServer({page: pageSource()});
  prepare?.(server);
  const [channel] = server.addMany({users: 8, postsPerChannel: amounts.posts});
  // This name puts the channel at the top of the list.
  channel.display_name = 'All hands';
  server.addMany({channels: amounts.channels - 1});

  const browser = await openBrowser();
  const {page} = browser;
  // The loader of this script wraps every function in a call of `__name`, even those that are sent to the page.
  await page.context().addInitScript('globalThis.__name = (named) => named');
  await page.goto(server.url);
  await signIn(page, server.url, 'alice');
  await storeHistory(server, page, channel);

  return {
    server,
    page,
    channel,
    row: `[data-testid="channel_list.channel_item.${channel.name}"]`,
    newestPost: selectorOfPost(server.state.postsInChannel.of(channel.id).at(-1)?.id ?? ''),
    async close() {
      await browser.close();
      await server.close();
      if (browser.uncaught.length > 0) {
        throw browser.uncaught[0];
      }
    },
  };
}

export function selectorOfPost(postId: string): string {
  return `[data-testid="channel.post_list.post.${postId}"]`;
}

async function storeHistory({state}: ChatServer, page: Page, channel: RawChannel) {
  const posts = state.postsInChannel.of(channel.id).toReversed();
  for (let first = 0; first < posts.length; first += POSTS_A_WRITE) {
    // The pages overlap by one post, so that they are stored as one stretch.
    const some = posts.slice(first, first + POSTS_A_WRITE + 1).map((post) => presentPost(state, post, 'user'));
    await callApp(page, 'storePosts', channel.id, some);
  }
}
