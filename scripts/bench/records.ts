/*
 * Measures the record layer against better-sqlite3 alone on one table of messages: storing in
 * bulk, reading pages back, and storing single posts while lists are observed. `openOurs` opens a
 * database through the record layer, and `openPlain` builds the same layout from the schema of
 * such a database, so both sides work on equal tables and equal rows. Posts are worked out from a
 * running number, which fixes their id and time. A `Round` prepares its data and returns the work
 * to be done.
 */
import NodeDatabase from 'better-sqlite3';

import {boolean, json, number, string, tableSchema} from '@/database/records/columns';
import {below} from '@/database/records/conditions';
import {model} from '@/database/records/model';
import {openDatabase} from '@/database/records/open';
import type {Table} from '@/database/records/query';
import {sql} from '@/database/records/sql';
import {driver} from '@/platform/sqlite/driver.sim';
import {IN_MEMORY} from '@/platform/sqlite/paths';
import {safeParseJSON} from '@/utils/json';
import {chunk} from '@/utils/lists';

import {compare, type Figure, type Round} from './measure';
import {serverId} from './server_id';

const PAGE = 60;
const CHANNELS = 500;

/** One read takes too short a time to measure, so many are timed together. */
const READS = 200;

/** A table of its own, so that the figures stay comparable when the real one changes. */
const MessageSchema = tableSchema(
  'Message',
  {
    channelId: string,
    createAt: number,
    deleteAt: number,
    editAt: number,
    isPinned: boolean,
    message: string,
    messageSource: string,
    metadata: json(safeParseJSON).optional,
    originalId: string,
    pendingPostId: string,
    previousPostId: string,
    props: json(safeParseJSON),
    rootId: string.indexed,
    type: string.indexed,
    updateAt: number,
    userId: string.indexed,
  },
  [['channelId', 'createAt']],
);

class MessageModel extends model(MessageSchema) {}

declare module '@/database/records/tables' {
  interface Tables {
    Message: MessageModel;
  }
}

type Post = ReturnType<typeof aPost>;

export async function* recordsSuite(): AsyncIterable<Figure> {
  const posts = somePosts(0, 10_000, () => 0);
  yield await compare('store 10,000 posts in one write', 3, storing([posts]));
  yield await compare('the same in 100 writes', 3, storing(chunk(posts, 100)));
  yield* reading();
  yield await observed();
}

function storing(writes: Post[][]): {ours: Round; plain: Round} {
  return {
    async ours() {
      // Each round opens a new database, because it stores the same ids again.
      const ours = await openOurs();
      return async () => {
        for (const posts of writes) {
          await ours.store(posts);
        }
      };
    },
    async plain() {
      const plain = await openPlain();
      return () => writes.forEach((posts) => plain.store(posts));
    },
  };
}

async function* reading(): AsyncIterable<Figure> {
  const {ours, plain} = await openBoth(somePosts(0, 100_000, () => 0));
  // `below` leaves the end itself out, so pages do not overlap: page 0 holds posts 99,999 to
  // 99,940, and page 1, which ends at 99,940, starts with 99,939. The 200 pages cover 12,000
  // different posts.
  const ends = Array.from({length: READS}, (_, page) => timeOf(100_000 - page * PAGE));
  const readOurs = async () => {
    const pages = [];
    for (const end of ends) {
      pages.push(await newest(ours.table, channelId(0), end).fetch());
    }
    return pages;
  };
  const readPlain = () => () => ends.map((end) => plain.newest(channelId(0), end));

  yield await compare(`${READS} pages of 60 of 100,000 posts, first time`, 2, {ours: () => readOurs, plain: readPlain});
  // The set keeps the 12,000 records reachable, so they cannot be garbage collected during the
  // second comparison. Clearing it afterwards is also what keeps the set itself in use until then.
  const inUse = new Set([await readOurs()]);
  yield await compare('the same, rows in use', 0.5, {ours: () => readOurs, plain: readPlain});
  inUse.clear();
}

async function observed(): Promise<Figure> {
  // 30,000 posts over 500 channels give each channel 60, exactly one page. Each further post
  // therefore pushes the oldest one out of its channel's list.
  const {ours, plain} = await openBoth(somePosts(0, CHANNELS * PAGE, (count) => count % CHANNELS));
  for (let channel = 0; channel < CHANNELS; channel++) {
    newest(ours.table, channelId(channel)).observe().subscribe();
  }
  await ours.store([]);

  const rounds = (storeOne: (post: Post) => unknown): Round => {
    // Numbers go on where the stored posts end, so ids stay unique over the rounds. The 200 posts
    // of a round go to 200 different channels: the first round reaches channels 0 to 199, the
    // second 200 to 399.
    let stored = CHANNELS * PAGE;
    return () => {
      const posts = somePosts(stored, READS, (count) => count % CHANNELS);
      stored += READS;
      return async () => {
        for (const post of posts) {
          await storeOne(post);
        }
      };
    };
  };
  return compare(`store ${READS} single posts under 500 live observers`, 3, {
    ours: rounds((post) => ours.store([post])),
    plain: rounds((post) => {
      // Plain SQL has no observers, so it reads again the one page that the post has changed.
      plain.store([post]);
      plain.newest(post.channelId);
    }),
  });
}

function newest(table: Table<MessageModel>, channel: string, before = Number.MAX_SAFE_INTEGER) {
  // The index over `channelId` and `createAt` fits both the conditions and the order, so SQLite
  // can read the 60 rows from it without sorting.
  return table
    .where({channelId: channel, createAt: below(before)})
    .sortBy('createAt', 'desc')
    .take(PAGE);
}

async function openBoth(posts: Post[]) {
  const [ours, plain] = [await openOurs(), await openPlain()];
  await ours.store(posts);
  plain.store(posts);
  return {ours, plain};
}

async function openOurs() {
  const database = await openDatabase({
    name: 'bench',
    driver: await driver.openDriver(IN_MEMORY),
    models: [MessageModel],
    version: 1,
    generateId: () => crypto.randomUUID(),
  });
  const table = database.table('Message');
  const store = (posts: Post[]) =>
    database.write(posts.map((post) => table.prepareCreate((row) => Object.assign(row, post))));
  return {database, table, store};
}

/** The same table and indexes, used through better-sqlite3 alone. */
async function openPlain() {
  const layout = await (
    await openOurs()
  ).database.select<string>(sql`SELECT sql FROM sqlite_schema WHERE sql NOT NULL`);
  const database = new NodeDatabase(IN_MEMORY).exec(layout.join(';'));
  // The insert names no columns: there must be as many places as fields in `aPost`, `id` included.
  const places = ['id', ...Object.keys(MessageSchema.columns)].map(() => '?');
  const insert = database.prepare(`INSERT INTO Message VALUES (${places.join()})`);
  const select = database.prepare(
    `SELECT * FROM Message WHERE channel_id = ? AND create_at < ? ORDER BY create_at DESC LIMIT ${PAGE}`,
  );
  // better-sqlite3 binds neither plain objects nor booleans: `{from_bot: 'false'}` becomes JSON
  // text, and `true` becomes 1. A null would turn into the text "null", but no field of these
  // posts is null.
  const toStored = (value: unknown) =>
    typeof value === 'object' ? JSON.stringify(value) : typeof value === 'boolean' ? Number(value) : value;
  return {
    store: database.transaction((posts: Post[]) =>
      posts.forEach((post) => insert.run(Object.values(post).map(toStored))),
    ),
    newest: (channel: string, before = Number.MAX_SAFE_INTEGER) => select.all(channel, before),
  };
}

function somePosts(first: number, length: number, channelOf: (count: number) => number): Post[] {
  return Array.from({length}, (_, place) => aPost(first + place, channelOf(first + place)));
}

/** Its fields stand in the order of the table's columns. */
function aPost(count: number, channel: number) {
  return {
    id: serverId('p', count),
    channelId: channelId(channel),
    createAt: timeOf(count),
    deleteAt: 0,
    editAt: 0,
    isPinned: count % 50 === 0,
    message: `Message ${count}: the build is green again, so I will tag the release after lunch.`,
    messageSource: '',
    metadata: {},
    originalId: '',
    pendingPostId: '',
    previousPostId: serverId('p', count - 1),
    props: {from_bot: 'false'},
    rootId: count % 5 === 0 ? serverId('p', count - 3) : '',
    type: '',
    updateAt: timeOf(count),
    userId: serverId('u', count % 40),
  };
}

function channelId(channel: number): string {
  return serverId('c', channel);
}

function timeOf(count: number): number {
  // Posts are a second apart, so no two share a time and sorting by it leaves no ties.
  return 1_700_000_000_000 + count * 1000;
}
