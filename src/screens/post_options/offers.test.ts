import {aPost} from '@test/fixtures';
import {type Situation, signedInServer} from '@test/signed_in_server';
import {firstValueFrom} from 'rxjs';

import {Screens} from '@/constants/screens';
import {getChannelById} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import type {Database} from '@/database/records/database';
import type {RawPost} from '@/types/post';

import {observeOffers, type Setting} from './offers';
import {mergeRecentWithDefault} from './reaction_bar';

type Case = Situation & {name: string; post?: Partial<RawPost>; setting?: Partial<Setting>; offered: string};

const THEIRS = {user_id: 'other'};
const BURNING = {type: 'burn_on_read'} as const;
const LIMITED = {PostEditTimeLimit: '300'};
const secondsAgo = (seconds: number) => ({create_at: Date.now() - seconds * 1000});

test.each<Case>([
  {name: 'an own post', offered: 'reactions reply copyLink save copyText pin edit delete'},
  {name: "another's post", post: THEIRS, offered: 'reactions reply markAsUnread copyLink save copyText pin'},
  {
    name: "another's post, for an admin",
    post: THEIRS,
    prepare: (server) => (server.user('alice').roles = 'system_user system_admin'),
    offered: 'reactions reply markAsUnread copyLink save copyText pin edit delete',
  },
  {
    name: "a post of the user's webhook, in a thread, with copying forbidden",
    post: {props: {from_webhook: 'true'}},
    setting: {sourceScreen: Screens.THREAD, isCopyProtected: true, showAddReaction: false},
    offered: 'markAsUnread save pin edit delete',
  },
  {
    name: 'a post within the time to edit',
    post: secondsAgo(100),
    config: LIMITED,
    offered: 'reactions reply copyLink save copyText pin edit delete',
  },
  {
    name: 'a post past it',
    post: secondsAgo(300),
    config: LIMITED,
    offered: 'reactions reply copyLink save copyText pin delete',
  },
  {name: 'an own system message', post: {type: 'system_join_channel'}, offered: 'delete'},
  {name: 'an own burning post', post: BURNING, offered: 'receipts reactions copyLink save delete'},
  {name: 'a burning post that is still covered', post: {...BURNING, ...THEIRS}, offered: 'markAsUnread'},
])('offers what applies to $name', async ({post, setting, offered, ...situation}) => {
  const {database} = await signedInServer({...situation, posts: [aPost({user_id: 'user', ...post})]});
  expect(await offeredIn(database, setting)).toBe(offered);
});

test('offers no change in an archived channel, and nothing for a deleted post', async () => {
  const {database} = await signedInServer({posts: [aPost({user_id: 'user'})]});
  await (await getChannelById(database, 'channel'))?.update((channel) => (channel.deleteAt = 1));
  expect(await offeredIn(database)).toBe('copyLink save copyText');

  await (await getPostById(database, 'post'))?.update((post) => (post.deleteAt = 1));
  expect(await offeredIn(database)).toBeNull();
});

test('fills the recent reactions up to six, none of them twice', () => {
  expect(mergeRecentWithDefault(['tada', 'heart', 'thumbsup']).join(' ')).toBe(
    'tada heart +1 smiley white_check_mark eyes',
  );
});

async function offeredIn(database: Database, setting?: Partial<Setting>) {
  const usual = {
    serverUrl: 'https://chat.test',
    sourceScreen: Screens.PERMALINK,
    showAddReaction: true,
    isCopyProtected: false,
    locale: 'en',
  };
  const offers = await firstValueFrom(observeOffers(database, 'post', {...usual, ...setting}));
  return (
    offers &&
    Object.entries({receipts: offers.receipts, reactions: offers.reactions, ...offers.rows})
      .flatMap(([name, isOffered]) => (isOffered ? name : []))
      .join(' ')
  );
}
