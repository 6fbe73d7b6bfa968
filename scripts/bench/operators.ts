/*
 * Measures the server data operators against plain SQL on the same made-up data: a first sync,
 * single posts arriving while a screen is observed, and a query for unread channels. The teams,
 * users, channels and posts are built once, when the module loads, and shared by the three
 * benchmarks. Each benchmark fills a database through the operators, takes its rows over into a
 * bare better-sqlite3 database, and hands both sides to `compare`. A side is a function that
 * prepares a round and returns the work of that round, so building databases or posts stays out of
 * the work.
 */
import {aChannel, aChannelMembership, aPost, aReaction, aTeam, aUser} from '@test/fixtures';
import {emptyServerDatabase} from '@test/server_database';
import NodeDatabase from 'better-sqlite3';

import {collectModels} from '@/database/operator/models';
import {ServerDataOperator} from '@/database/operator/server';
import {queryMyChannelUnreads} from '@/database/queries/channel_unread';
import {has} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {joinSql, name, sql} from '@/database/records/sql';
import {serverSchema} from '@/database/schema/server';
import {IN_MEMORY} from '@/platform/sqlite/paths';
import type {RawPost} from '@/types/post';
import {chunk} from '@/utils/lists';

import {compare, type Figure, type Round} from './measure';
import {serverId} from './server_id';

const PAGE = 50;

/** Storing one post takes too short a time to measure, so many are timed together. */
const ARRIVALS = 200;
const READS = 100;

const teams = times(5, (count) => aTeam({id: serverId('t', count)}));
const users = times(5000, (count) => aUser({id: serverId('u', count), notify_props: {push: 'mention'}}));
/**
 * Every tenth channel holds three messages, which gives the 200 unread ones among 2,000. Their
 * numbers are multiples of ten, so with five teams they all fall to `teams[0]`, the team of
 * `open`: channel 30 gets 30 % 5 = 0.
 */
const channels = times(2000, (count) =>
  aChannel({
    id: serverId('c', count),
    team_id: teams[count % teams.length].id,
    total_msg_count: count % 10 === 0 ? 3 : 0,
  }),
);
const members = channels.map(({id}) => aChannelMembership({channel_id: id, user_id: users[0].id}));
/**
 * Each channel gets a run of 50 posts: 0 to 49 go to channel 0, 50 to 99 to channel 1. So 20,000
 * posts fill the first 400 channels and leave the others empty. `sync` cuts the list by the same
 * `PAGE`, so each of its pages belongs to one channel.
 */
const posts = times(20_000, (count) => somePost(count, channels[Math.floor(count / PAGE)].id));
const open = channels[0];

export async function* operatorsSuite(): AsyncIterable<Figure> {
  yield await firstSync();
  yield await arrivingPosts();
  yield await unreadChannels();
}

/** Plain SQL gets finished rows: it neither looks for stored ones nor works anything out. */
async function firstSync(): Promise<Figure> {
  const tables = await rowsOf(await synced());
  return compare('first sync: 5 teams, 2,000 channels, 5,000 users, 20,000 posts', 5, {
    async ours() {
      // Each round needs an empty database, since it stores the same ids again.
      const operator = new ServerDataOperator(await emptyServerDatabase());
      return () => sync(operator);
    },
    async plain() {
      const plain = await openPlain();
      return () => insertAll(plain, tables);
    },
  });
}

/** Plain SQL stores the post, moves the end of the chunk and reads the one list that has changed. */
async function arrivingPosts(): Promise<Figure> {
  const database = await synced();
  const operator = new ServerDataOperator(database);
  const plain = await openPlain();
  insertAll(plain, await rowsOf(database));
  await observeAScreen(database);

  const insert = plain.prepare(
    'INSERT INTO Post (id, channel_id, create_at, user_id, message, root_id, type) VALUES (?, ?, ?, ?, ?, ?, ?)',
  );
  const widen = plain.prepare('UPDATE PostsInChannel SET latest = ? WHERE channel_id = ?');
  const newest = plain.prepare(`SELECT * FROM Post WHERE channel_id = ? ORDER BY create_at DESC LIMIT ${PAGE}`);
  return compare(`${ARRIVALS} arriving posts under 300 live observers`, 3, {
    ours: arrivals((post) =>
      operator.handlePosts({actionType: 'RECEIVED_NEW', order: [post.id], posts: [post], prepareRecordsOnly: false}),
    ),
    plain: arrivals(
      plain.transaction((post: RawPost) => {
        insert.run(post.id, post.channel_id, post.create_at, post.user_id, post.message, post.root_id, post.type);
        widen.run(post.create_at, post.channel_id);
        return newest.all(post.channel_id);
      }),
    ),
  });
}

async function unreadChannels(): Promise<Figure> {
  const database = await synced();
  const plain = await openPlain();
  insertAll(plain, await rowsOf(database));
  // An empty `team_id` matches too, so channels that belong to no team are listed with those of
  // the team.
  const unread = plain.prepare(`SELECT MyChannel.* FROM MyChannel JOIN Channel USING (id)
    WHERE team_id IN (?, '') AND delete_at = 0 AND (is_unread OR mentions_count > 0) ORDER BY last_post_at DESC`);
  const repeating = (read: () => unknown) => () => async () => {
    for (let count = 0; count < READS; count++) {
      await read();
    }
  };
  return compare(`${READS} times the 200 unread channels among 2,000`, 2, {
    ours: repeating(() => queryMyChannelUnreads(database, open.team_id).fetch()),
    plain: repeating(() => unread.all(open.team_id)),
  });
}

function arrivals(store: (post: RawPost) => unknown): Round {
  // The counter outlives the rounds, so ids and times go on after the stored posts: the first
  // round makes 20,000 to 20,199, the next starts at 20,200. `ours` and `plain` each have their
  // own counter, and so store the same posts, each in its own database.
  let stored = posts.length;
  return () => {
    const arriving = times(ARRIVALS, () => somePost(stored++, open.id));
    return async () => {
      for (const post of arriving) {
        await store(post);
      }
    };
  };
}

/**
 * Starts four observers for each post on the screen, one for each of 97 rows of the channel list, and three for lists.
 */
async function observeAScreen(database: Database) {
  const table = database.table.bind(database);
  // 50 posts with four observers each make 200. With 97 channel rows and three lists, that is the
  // 300 in the benchmark's name.
  for (const post of posts.slice(0, PAGE)) {
    table('Post').where({id: post.id}).observeFirst().subscribe();
    table('User').where({id: post.user_id}).observeFirst().subscribe();
    table('Reaction').where({postId: post.id}).observe().subscribe();
    table('File').where({postId: post.id}).observe().subscribe();
  }
  for (const {id} of channels.slice(0, 97)) {
    table('MyChannel').where({id}).observeFirst().subscribe();
  }
  table('MyChannel')
    .where({isUnread: true}, has(table('Channel').where({teamId: open.team_id})))
    .observe()
    .subscribe();
  table('PostsInChannel').where({channelId: open.id}).observe(['latest']).subscribe();
  table('Post').where({channelId: open.id}).sortBy('createAt', 'desc').take(PAGE).observe().subscribe();
  await database.write([]);
}

async function synced(): Promise<Database> {
  const database = await emptyServerDatabase();
  await sync(new ServerDataOperator(database));
  return database;
}

async function sync(operator: ServerDataOperator) {
  // The handlers only prepare their records here, and one write stores them all. `order` runs from
  // the newest post to the oldest, the reverse of how the posts are made.
  const changes = await collectModels(operator.database, [
    operator.handleTeam({teams, prepareRecordsOnly: true}),
    operator.handleChannel({channels, prepareRecordsOnly: true}),
    operator.handleChannelInfo({channelInfos: channels, prepareRecordsOnly: true}),
    operator.handleChannelMembership({channelMemberships: members, prepareRecordsOnly: true}),
    operator.handleMyChannel({channels, myChannels: members, isCRTEnabled: false, prepareRecordsOnly: true}),
    operator.handleMyChannelSettings({settings: members, prepareRecordsOnly: true}),
    operator.handleUsers({users, prepareRecordsOnly: true}),
    ...chunk(posts, PAGE).map((page) =>
      operator.handlePosts({
        actionType: 'RECEIVED_IN_CHANNEL',
        order: page.map(({id}) => id).reverse(),
        posts: page,
        prepareRecordsOnly: true,
      }),
    ),
  ]);
  await operator.database.write(changes);
}

/** The same tables and indexes, used through better-sqlite3 alone. */
async function openPlain() {
  // SQLite keeps no SQL text for the indexes it makes by itself for keys. They come back with
  // their tables.
  const layout = await (
    await emptyServerDatabase()
  ).select<string>(sql`SELECT sql FROM sqlite_schema WHERE sql NOT NULL`);
  return new NodeDatabase(IN_MEMORY).exec(layout.join(';'));
}

type Rows = {table: string; rows: unknown[][]};

async function rowsOf(database: Database): Promise<Rows[]> {
  const tables = serverSchema.models.map(async ({schema}) => {
    // `insertAll` names no columns, so the values must stand in the order of the table's columns,
    // with `id` first.
    const columns = joinSql(['id', ...Object.keys(schema.columns)].map(name), ', ');
    const texts = await database.select<string>(sql`SELECT json_array(${columns}) || '' FROM ${name(schema.name)}`);
    return {table: schema.name, rows: texts.map((text) => JSON.parse(text))};
  });
  // An empty table has no `rows[0]` from which `insertAll` could count the places.
  return (await Promise.all(tables)).filter(({rows}) => rows.length > 0);
}

function insertAll(plain: NodeDatabase.Database, tables: Rows[]) {
  // One transaction spans all tables. Without it SQLite would commit after each row.
  plain.transaction(() => {
    for (const {table, rows} of tables) {
      const insert = plain.prepare(`INSERT INTO "${table}" VALUES (${rows[0].map(() => '?').join()})`);
      rows.forEach((row) => insert.run(row));
    }
  })();
}

/** Every fifth post is a reply, and every tenth has a reaction. */
function somePost(count: number, channelId: string): RawPost {
  const id = serverId('p', count);
  // Post 9 answers post 6, which is itself no reply. Both lie in the same run of 50, so a thread
  // never spans two channels.
  return aPost({
    id,
    channel_id: channelId,
    user_id: users[count % users.length].id,
    root_id: count % 5 === 4 ? serverId('p', count - 3) : '',
    create_at: 1_700_000_000_000 + count * 1000,
    message: `Message ${count}: the build is green again, so I will tag the release after lunch.`,
    metadata: count % 10 === 0 ? {reactions: [aReaction({post_id: id})]} : {},
  });
}

function times<T>(length: number, make: (count: number) => T): T[] {
  return Array.from({length}, (_, count) => make(count));
}
