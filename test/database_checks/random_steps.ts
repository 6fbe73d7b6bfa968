/*
 * Takes steps chosen by a seeded generator on a small library database, and after each one
 * compares it with plain SQL read straight from the driver. A step adds or drops observers,
 * writes, cancels, provokes a failure or runs raw SQL, and returns how many writes it took. The
 * observers are checked first, against their hand-written statements, and then the records in
 * `held` against their rows; this order lets the second check include what the observers have just
 * shown. The steps and the wrapped driver share a flag that makes the next write fail. After every
 * fifty steps, references are let go and garbage is collected, so that records must also be found
 * or built anew.
 */
import {setImmediate} from 'node:timers/promises';
import {setFlagsFromString} from 'node:v8';
import {runInNewContext} from 'node:vm';

import type {Subscription} from 'rxjs';

import {above, anyOf, has, not, oneOf} from '@/database/records/conditions';
import type {Model} from '@/database/records/model';
import type {Query} from '@/database/records/query';
import {name, sql, type Value} from '@/database/records/sql';
import {openLibraryOn} from '@/database/records/testing';
import type {Driver} from '@/platform/sqlite';

/**
 * This is also the range from which the index of an observer to drop is drawn. With 10 observers,
 * the indices 10 to 24 meet nobody, so 15 draws in 25 drop none.
 */
const MAX_OBSERVERS = 25;

/**
 * No id may occur in two tables: `tableOf` finds the table by the id alone, and `World.held` has
 * no other key.
 */
const SHELVES = ['s1', 's2', 's3'];
const BOOKS = ['b1', 'b2', 'b3', 'b4', 'b5', 'b6'];
const LOANS = ['l1', 'l2', 'l3', 'l4'];
const READERS = ['r1', 'r2'];
const NUMBERS = [0, 1, 2, 3];
const WORDS = ['', 'x', 'y'];

/** There are so few values that rows often meet the conditions, join, and sort alike. */
const TABLES: Record<string, {ids: string[]; columns: Record<string, Array<Value | boolean>>}> = {
  Shelf: {ids: SHELVES, columns: {room: WORDS, isOpen: [false, true]}},
  Book: {ids: BOOKS, columns: {shelfId: SHELVES, title: WORDS, pages: NUMBERS, note: [null, ...WORDS]}},
  Loan: {ids: LOANS, columns: {bookId: BOOKS, reader: READERS, days: NUMBERS}},
  Reader: {ids: READERS, columns: {town: WORDS}},
  Fine: {ids: ['f1', 'f2'], columns: {loanId: LOANS, amount: NUMBERS}},
};

type Library = Awaited<ReturnType<typeof openLibraryOn>>;
/**
 * These values are pasted between quotes into the hand-written statements, so none of them may
 * contain a quote.
 */
type Picks = {shelf: string; book: string; word: string; count: number};

/** Each query comes with a statement that asks the same, written by hand. */
const QUERIES: Array<(library: Library, picks: Picks) => [table: string, Query<Model>, plain: string]> = [
  ({books}) => ['Book', books, 'ORDER BY rowid'],
  ({books}, {book}) => ['Book', books.where({id: book}), `WHERE id = '${book}'`],
  ({books}, {shelf, count}) => [
    'Book',
    books.where({pages: count, shelfId: shelf}),
    `WHERE pages = ${count} AND shelf_id = '${shelf}' ORDER BY rowid`,
  ],
  ({books}, {shelf}) => [
    'Book',
    books.where({shelfId: shelf}).sortBy('pages', 'desc').take(2),
    `WHERE shelf_id = '${shelf}' ORDER BY pages DESC, rowid DESC LIMIT 2`,
  ],
  ({books}, {shelf}) => [
    'Book',
    books
      .where({shelfId: oneOf([shelf, 's1'])})
      .sortBy('title')
      .skip(1),
    `WHERE shelf_id IN ('${shelf}', 's1') ORDER BY title, rowid LIMIT -1 OFFSET 1`,
  ],
  ({books}, {word, count}) => [
    'Book',
    books.where(anyOf({title: word}, {pages: above(count), note: null})),
    `WHERE title = '${word}' OR (pages > ${count} AND note IS NULL) ORDER BY rowid`,
  ],
  ({shelves}) => ['Shelf', shelves.where({isOpen: true}), 'WHERE is_open ORDER BY rowid'],
  ({shelves}, {shelf}) => ['Shelf', shelves.where({id: shelf}), `WHERE id = '${shelf}'`],
  ({loans}, {count}) => ['Loan', loans.where({days: count}), `WHERE days = ${count} ORDER BY rowid`],
  ({books, shelves}, {word}) => [
    'Book',
    books.where(has(shelves.where({room: word}))),
    `WHERE shelf_id IN (SELECT id FROM Shelf WHERE room = '${word}') ORDER BY rowid`,
  ],
  ({books, shelves}, {word}) => [
    'Shelf',
    shelves.where(has(books.where({note: not(word)}))),
    `WHERE id IN (SELECT shelf_id FROM Book WHERE note IS NOT '${word}') ORDER BY rowid`,
  ],
  ({books, loans, shelves}) => [
    'Loan',
    loans.where(has(books.where(has(shelves.where({isOpen: true}))))),
    'WHERE book_id IN (SELECT Book.id FROM Book JOIN Shelf ON Shelf.id = shelf_id WHERE is_open) ORDER BY rowid',
  ],
  ({books, loans}, {count, shelf}) => [
    'Book',
    books.where(anyOf({shelfId: shelf}, has(loans.where({days: count})))),
    `WHERE shelf_id = '${shelf}' OR id IN (SELECT book_id FROM Loan WHERE days = ${count}) ORDER BY rowid`,
  ],
  ({fines, loans, readers}, {word}) => [
    'Fine',
    fines.where(has(loans.where(has(readers.where({town: word}))))).sortBy('amount'),
    `WHERE loan_id IN (SELECT Loan.id FROM Loan JOIN Reader ON Reader.id = reader WHERE town = '${word}') ORDER BY amount, rowid`,
  ],
  ({fines, loans, readers}, {count}) => [
    'Reader',
    readers.where(has(loans.where(has(fines.where({amount: above(count)}))))),
    `WHERE id IN (SELECT reader FROM Loan JOIN Fine ON Loan.id = loan_id WHERE amount > ${count}) ORDER BY rowid`,
  ],
  ({books, loans}) => [
    'Loan',
    loans.where(has(books.sortBy('pages').take(2))),
    'WHERE book_id IN (SELECT id FROM Book ORDER BY pages, rowid LIMIT 2) ORDER BY rowid',
  ],
  ({books}, {shelf}) => [
    'Book',
    books.where({shelfId: shelf}, sql`pages >= (SELECT avg(pages) FROM Book)`, sql`note IS NOT title`),
    `WHERE shelf_id = '${shelf}' AND pages >= (SELECT avg(pages) FROM Book) AND note IS NOT title ORDER BY rowid`,
  ],
  ({books}, {count}) => [
    'Book',
    books.select(sql`SELECT book_id FROM Loan WHERE days >= ${count} ORDER BY book_id DESC`),
    `WHERE id IN (SELECT book_id FROM Loan WHERE days >= ${count}) ORDER BY id DESC`,
  ],
];

type Observer = {
  /** Selects the ids and the followed column of the rows that the observer should have. */
  plain: string;
  /**
   * The JSON text that `plain` gave at the last check. Before the first check it is undefined,
   * which differs from any text, so a new observer owes one emission even when its rows come to
   * `[]`.
   */
  expected?: string;
  /**
   * Counted since the last check, which sets it back to 0.
   */
  emissions: number;
  records: Model[];
  subscription?: Subscription;
};

// V8 gives `gc` only to contexts made after the flag is set. So the flag comes first, and the
// function is fetched from a new context.
setFlagsFromString('--expose-gc');
const collectGarbage: () => void = runInNewContext('gc');

class World {
  private observers: Observer[] = [];
  /**
   * The one object for each id met since the last `forgetAll`, kept even after its row is deleted.
   * If the id comes back, the same object must come with it.
   */
  private readonly held = new Map<string, Model>();

  constructor(
    private readonly library: Library,
    private readonly disk: {failsNextWrite: boolean},
    private seed: number,
  ) {}

  /** Each does one thing, and returns the number of writes that it took. */
  private readonly actions: Array<() => Promise<number>> = [
    async () => {
      // `observe` draws and subscribes without waiting, so both queries start in the same turn as
      // the empty write. Since no write is counted, older observers must stay silent.
      await Promise.all([this.observe(), this.observe(), this.library.database.write([])]);
      return 0;
    },
    async () => {
      this.observers.splice(this.below(MAX_OBSERVERS), 1).at(0)?.subscription?.unsubscribe();
      return 0;
    },
    ...Array(4).fill(async () => {
      // The same function fills four of the ten places, so about four steps in ten are ordinary
      // writes.
      await this.writeAndCompare(await this.prepare());
      return 1;
    }),
    async () => {
      const records = await this.prepare();
      // The wrapped driver clears the flag when it meets a write, and the line after the write
      // clears it in any case. One write is reported, but after a rollback the plain result is the
      // same as before, so the observers must not emit.
      this.disk.failsNextWrite = true;
      await this.library.database.write(records).catch(() => undefined);
      this.disk.failsNextWrite = false;
      return 1;
    },
    async () => {
      // Nothing reaches the tables, so the observers must stay silent, and the records must show
      // their stored values again with nothing pending.
      await this.library.database.cancel(await this.prepare());
      return 0;
    },
    // Prepares, writes and cancels changes while other writes of the same rows are running.
    async () => {
      const {database} = this.library;
      const running: Array<Promise<unknown>> = [];
      // All three plans read their rows before the first change is prepared. The second and third
      // therefore work with what they read earlier, though a write begun in between may have
      // altered or removed those rows.
      for (const prepareMore of [await this.plan(), await this.plan(), await this.plan()]) {
        const records = prepareMore();
        running.push(this.below(5) ? database.write(records).catch(() => undefined) : database.cancel(records));
        running.push(this.observe(), database.table('Book').fetch());
        if (!this.below(5)) {
          this.disk.failsNextWrite = true;
        }
        // Lets 0 to 11 microtasks pass, so that the next changes are prepared at varying points of
        // the writes still running.
        for (let ticks = this.below(12); ticks > 0; ticks--) {
          await Promise.resolve();
        }
      }
      await Promise.all(running);
      await database.write([]);
      // The flag may have been set after the last write reached the driver. Left on, it would make
      // an ordinary write of a later step fail.
      this.disk.failsNextWrite = false;
      return 3;
    },
    async () => {
      const {shelf, book, count} = this.picks();
      const statements = [
        sql`UPDATE Book SET pages = ${count} WHERE shelf_id = ${shelf}`,
        sql`DELETE FROM Loan WHERE days = ${count}`,
        sql`INSERT OR IGNORE INTO Book (id, shelf_id) VALUES (${book}, ${shelf})`,
        sql`INSERT OR IGNORE INTO Shelf (id, is_open) VALUES (${shelf}, TRUE)`,
      ];
      // Changes rows without going through records, yet the held records must agree with them
      // afterwards. Both statements, which may be the same one twice, count as a single write, so
      // an observer may emit once at most.
      await this.library.database.run(this.pick(statements), this.pick(statements));
      return 1;
    },
  ];

  async step() {
    const writes = await this.pick(this.actions)();
    await Promise.all(this.observers.map((observer) => this.checkObserver(observer, writes)));
    await Promise.all([...this.held].map(([id, record]) => this.checkRecord(id, record)));
  }

  async forgetAll() {
    // The first two observers go on and keep their latest records alive. The next check thus shows
    // whether those objects are still the ones in use after a collection, while other records may
    // have gone.
    this.observers.splice(2).forEach(({subscription}) => subscription?.unsubscribe());
    this.held.clear();
    // Records behind weak references cannot be collected before the present task has ended.
    await setImmediate();
    collectGarbage();
  }

  private async observe() {
    if (this.observers.length >= MAX_OBSERVERS) {
      return;
    }
    const [table, query, rest] = this.pick(QUERIES)(this.library, this.picks());
    // Without a column the id is selected twice, so only a change of the rows or their order
    // counts. With `pages`, a new number in a row that stays counts too.
    const column = this.pick([undefined, ...Object.keys(TABLES[table].columns)]);
    const plain = `SELECT json_array(id, ${name(column ?? 'id').text}) AS value FROM ${table} ${rest}`;
    const observer: Observer = {plain, emissions: 0, records: []};
    // The table is chosen by chance, so the compiler cannot know its columns.
    observer.subscription = query.observe(column ? [column as 'id'] : undefined).subscribe((records) => {
      observer.emissions++;
      observer.records = records;
      records.forEach((record) => this.held.has(record.id) || this.held.set(record.id, record));
    });
    this.observers.push(observer);
  }

  private async prepare(): Promise<Model[]> {
    return (await this.plan())();
  }

  /** Reads the rows for up to four changes, and returns the function that prepares these. */
  private async plan(): Promise<() => Model[]> {
    const changes: Array<() => Model> = [];
    for (let count = 1 + this.below(4); count > 0; count--) {
      const [tableName, {ids, columns}] = this.pick(Object.entries(TABLES));
      const table = this.library.database.table(tableName);
      const id = this.pick(ids);
      const chosen = Object.entries(columns).filter(() => this.below(2));
      const values = Object.fromEntries(chosen.map(([property, choices]) => [property, this.pick(choices)]));
      const create = () => table.prepareCreate((row) => Object.assign(row, {id}, values));
      // One time in four the row is not looked up, so a create can be prepared for an id that
      // already has a row. No later draw depends on the answer, which keeps the choices the same
      // for a seed.
      const stored = this.below(4) ? await table.where({id}).fetchFirst() : undefined;
      if (!this.below(5)) {
        // Without a row that was read, the record is created and destroyed in the same batch, and
        // nothing may be stored under its id afterwards.
        changes.push(() => (stored ?? create()).prepareDestroyPermanently());
      } else {
        changes.push(() => stored?.prepareUpdate((row) => Object.assign(row, values)) ?? create());
      }
    }
    // The changes are prepared in one go without waiting, so no other write can come between them.
    // Two of them may concern the same id.
    return () => changes.map((change) => this.hold(change()));
  }

  private hold(record: Model): Model {
    // Whether a record was read, created or emitted, there must be one object for its id. An id
    // not met since the last `forgetAll` is accepted as it comes.
    expect((this.held.get(record.id) ?? record) === record).toBe(true);
    this.held.set(record.id, record);
    return record;
  }

  /** Writes the changes, and checks that exactly what was prepared is stored. */
  private async writeAndCompare(records: Model[]) {
    // Noted before the write, because afterwards a record no longer has anything pending. If a
    // record is in the list twice, both entries already describe its final state.
    const wishes = records.map((record) => ({
      id: record.id,
      isDestroyed: record.pending === 'destroy',
      columns: Object.fromEntries(record.changedColumns.map((property) => [property, valueOf(record, property)])),
    }));
    await this.library.database.write(records);
    for (const {id, isDestroyed, columns} of wishes) {
      expect(await this.storedRow(id)).toEqual(isDestroyed ? undefined : expect.objectContaining(columns));
    }
  }

  private async checkObserver(observer: Observer, writes: number) {
    // `json(value)` nests the arrays, as in `[["b1",2],["b4",0]]`. Without it each would be a
    // string, and `[id]` below would take its first character, a bracket.
    const text = `SELECT json_group_array(json(value)) FROM (${observer.plain})`;
    const expected = String(await this.library.driver.read({text, args: []}));
    const ids = JSON.parse(expected).map(([id]: string[]) => id);
    const {plain, emissions, records} = observer;
    expect({plain, ids: records.map((record) => this.hold(record).id)}).toEqual({plain, ids});
    // With at most one write, an observer must emit exactly once if its plain result changed, and
    // otherwise not at all. Several writes can change a value from 0 to 1 and back, which may emit
    // although the result is the same, so then only the rows are compared.
    if (writes <= 1) {
      expect({plain, emissions}).toEqual({plain, emissions: Number(expected !== observer.expected)});
    }
    Object.assign(observer, {expected, emissions: 0});
  }

  private async checkRecord(id: string, record: Model) {
    // A missing row becomes an empty object. The query below must then find nothing, and no
    // columns are left to compare.
    const stored = (await this.storedRow(id)) ?? {};
    expect({id, pending: record.pending}).toEqual({id, pending: undefined});
    // After a cancelled create, the record does not know that its row exists in the database. Reading the row tells it.
    const found = await record.database.table(tableOf(id)).where({id}).fetchFirst();
    expect(found === ('id' in stored ? record : undefined)).toBe(true);
    expect(Object.fromEntries(Object.keys(stored).map((property) => [property, valueOf(record, property)]))).toEqual(
      stored,
    );
  }

  private async storedRow(id: string): Promise<Record<string, Value> | undefined> {
    const pairs = ['id', ...Object.keys(TABLES[tableOf(id)].columns)].map(
      (column) => `'${column}', ${name(column).text}`,
    );
    // The keys are the property names and the values come from the SQL columns, so `shelfId` holds
    // what is in `shelf_id`. The result can thus be compared with a record directly.
    const text = `SELECT json_object(${pairs.join()}) FROM ${tableOf(id)} WHERE id = ?`;
    const row = await this.library.driver.read({text, args: [id]});
    return row === null ? undefined : JSON.parse(String(row));
  }

  private picks(): Picks {
    return {shelf: this.pick(SHELVES), book: this.pick(BOOKS), word: this.pick(WORDS), count: this.pick(NUMBERS)};
  }

  private pick<T>(choices: readonly T[]): T {
    return choices[this.below(choices.length)];
  }

  private below(limit: number): number {
    // `Math.imul` and `>>> 0` keep the state a whole number below 2 ** 32, and the division makes
    // the result at least 0 and less than `limit`. Seed 1 becomes 1015568748, about 0.236 of the
    // range, so a limit of 10 gives 2. One more draw anywhere changes all that follow for a seed.
    this.seed = (Math.imul(this.seed, 1664525) + 1013904223) >>> 0;
    return Math.floor((this.seed / 2 ** 32) * limit);
  }
}

function tableOf(id: string): string {
  return Object.keys(TABLES).filter((table) => TABLES[table].ids.includes(id))[0];
}

/** The value as SQLite stores it. */
function valueOf(record: Model, property: string): unknown {
  const value: unknown = Reflect.get(record, property);
  return typeof value === 'boolean' ? Number(value) : value;
}

/** Takes random steps. After each one, observers and records must agree with plain SQLite. */
export async function takeRandomSteps(driver: Driver, {seed, steps}: {seed: number; steps: number}): Promise<void> {
  const disk = {failsNextWrite: false};
  const library = await openLibraryOn({
    ...driver,
    write(statements) {
      // The failing statement comes last, so that the driver has something to roll back.
      const failing = disk.failsNextWrite ? [sql`INSERT INTO Nowhere DEFAULT VALUES`] : [];
      // Cleared before the driver starts, so that writes which arrive while this one fails are not
      // hit as well.
      disk.failsNextWrite = false;
      return driver.write([...statements, ...failing]);
    },
  });
  const world = new World(library, disk, seed);
  for (let step = 1; step <= steps; step++) {
    await world.step();
    // With 120 steps this happens after steps 50 and 100. The checks of the following step then
    // fill `held` again.
    if (step % 50 === 0) {
      await world.forgetAll();
    }
  }
}
