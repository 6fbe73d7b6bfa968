import {firstValueFrom, type Observable, of, switchMap} from 'rxjs';

import {control} from '@/platform/sqlite/driver.sim';
import {startDetached} from '@/utils/detached';
import {withTimeLimit} from '@/utils/promises';

import {json} from './columns';
import {above, anyOf, atLeast, below, between, has, like, noneOf, not, oneOf} from './conditions';
import type {Editable, Model} from './model';
import type {Query} from './query';
import {name, sql} from './sql';
import {type BookModel, openLibrary} from './testing';

type Library = Awaited<ReturnType<typeof openLibrary>>;

/** Filled by statements, so that no row is in use yet. */
async function stockedLibrary(): Promise<Library> {
  const library = await openLibrary();
  await library.database.run(
    sql`INSERT INTO Shelf VALUES ('s1', 'hall', 1), ('s2', 'attic', 0)`,
    sql`INSERT INTO Book VALUES ('c', 's1', 'Cats', 20, NULL, '["pets"]'), ('a', 's2', 'Ants', 10, 'torn', ''), ('b', 's1', 'Bees', 20, 'new', '{')`,
    sql`INSERT INTO Loan VALUES ('l1', 'a', 'ann', 3), ('l2', 'a', 'bob', 9), ('l3', 'b', 'bob', 1)`,
  );
  return library;
}

function aBook({books}: Library, fields: Partial<Editable<BookModel>>) {
  return books.prepareCreate((row) => Object.assign(row, fields));
}

function collect<T, V>(source: Observable<T>, read: (value: T) => V): V[] {
  const values: V[] = [];
  source.subscribe((value) => values.push(read(value)));
  return values;
}

const idsOf = (records: Model[]) => records.map(({id}) => id).join();

describe('queries', () => {
  test.each<[string, (library: Library) => Query<Model>, string]>([
    ['all rows, in the order of creation', ({books}) => books, 'c,a,b'],
    ['two columns', ({books}) => books.where({shelfId: 's1', title: 'Bees'}), 'b'],
    ['a flag', ({shelves}) => shelves.where({isOpen: false}), 's2'],
    ['null', ({books}) => books.where({note: null}), 'c'],
    ['undefined as no value', ({books}) => books.where({id: undefined}), ''],
    ['not null', ({books}) => books.where({note: not(null)}), 'a,b'],
    ['not, with null', ({books}) => books.where({note: not('torn')}), 'c,b'],
    ['open ends', ({books}) => books.where(anyOf({pages: above(20)}, {pages: below(10)})), ''],
    ['closed ends', ({books}) => books.where({pages: atLeast(10)}, {pages: between(10, 10)}), 'a'],
    ['a very long list', ({books}) => books.where({id: oneOf([...Array(50_000).fill('x'), 'b'])}), 'b'],
    ['noneOf, with null', ({books}) => books.where({note: noneOf(['new'])}), 'c,a'],
    ['like', ({books}) => books.where({title: like('%TS')}), 'c,a'],
    ['the text of a JSON column', ({books}) => books.where({tags: like('%"pets"%')}), 'c'],
    ['alternatives', ({books}) => books.where(anyOf({pages: 20, note: 'new'}, {title: 'Ants'}), {shelfId: 's1'}), 'b'],
    ['no alternative', ({books}) => books.where(anyOf()), ''],
    ['each joined row once', ({books, loans}) => books.where(has(loans)), 'a,b'],
    ['a nested join', (l) => l.loans.where(has(l.books.where(has(l.shelves.where({isOpen: true}))))), 'l3'],
    ['a join with a limit', ({books, loans}) => loans.where(has(books.sortBy('pages').take(1))), 'l1,l2'],
    ['equal rows reversed when descending', ({books}) => books.sortBy('pages', 'desc'), 'b,c,a'],
    ['a page', ({books}) => books.sortBy('title').skip(1).take(1), 'b'],
    ['a column by its name', ({books}) => books.where(sql`${name('shelfId')} IN ${['s2']}`), 'a'],
    ['a hostile value', ({books}) => books.where(sql`title = ${"' OR 1 --"}`), ''],
    ['own ids, each once', ({books}) => books.select(sql`SELECT book_id FROM Loan ORDER BY days LIMIT ${3}`), 'b,a'],
    ['own ids, narrowed', ({books}) => books.select(sql`SELECT book_id FROM Loan`).where(sql`id > 'a'`), 'b'],
  ])('asking for %s finds the same as rows, ids and count', async (_, build, expected) => {
    const query = build(await stockedLibrary());
    // These questions are asked at the same moment, so that they are sent as one.
    const [records, ids, count] = await Promise.all([query.fetch(), query.fetchIds(), query.fetchCount()]);
    expect([idsOf(records), ids.join(), count]).toEqual([expected, expected, records.length]);
  });

  test('relations lead both ways from one association', async () => {
    const {books} = await stockedLibrary();
    const shelf = await (await books.find('b')).shelf.fetchFirst();
    expect(await shelf?.books.fetchIds()).toEqual(['c', 'b']);
    await expect(books.find('nothing')).rejects.toThrow('no row');
  });

  test('observers that start together share their reads, and an equal one costs none', async () => {
    const {books, database, driver} = await stockedLibrary();
    const read = jest.spyOn(driver, 'read');
    const observeId = (title: string) => collect(books.where({title}).observeFirst(), (book) => book?.id);
    const heard = ['Ants', 'Bees', 'Cats', 'Dogs'].map(observeId);
    await database.write([]);
    expect(heard).toEqual([['a'], ['b'], ['c'], [undefined]]);
    expect(observeId('Ants')).toEqual(['a']);
    expect(read).toHaveBeenCalledTimes(2);
  });

  test.each<[string, (library: Library) => Query<Model>, string, number, number]>([
    ['a row by its id', ({books}) => books.where({id: 'a'}), 'a', 1, 0],
    ['a row by its id and more', ({books}) => books.where({id: 'a', pages: 99}), '', 1, 1],
    ['what follows a row', ({books}) => books.where({id: 'a'}).skip(1), '', 1, 1],
    ['one of no values', ({books}) => books.where({title: oneOf([])}), '', 0, 0],
    ['a table in memory', ({shelves}) => shelves.where({room: 'hall'}), 's1', 2, 0],
    ['a row that is missing from it', ({shelves}) => shelves.where({id: 's9'}), '', 1, 0],
  ])('fetching %s, at first and again, costs no needless read', async (_, query, ids, atFirst, again) => {
    const library = await stockedLibrary();
    const read = jest.spyOn(library.driver, 'read');
    const found = await query(library).fetch();
    expect([idsOf(found), read.mock.calls.length]).toEqual([ids, atFirst]);
    expect([await query(library).fetch(), read.mock.calls.length]).toEqual([found, atFirst + again]);
  });

  test('a table in memory is read again after a read has failed', async () => {
    const {shelves, driver} = await stockedLibrary();
    const read = jest.spyOn(driver, 'read').mockRejectedValue(new Error('disk'));
    await expect(shelves.fetch()).rejects.toThrow('disk');
    read.mockRestore();
    expect(idsOf(await shelves.fetch())).toBe('s1,s2');
  });
});

describe('records', () => {
  test('unset columns hold nothing, and JSON is sanitised and frozen', async () => {
    const library = await stockedLibrary();
    const book = aBook(library, {pages: NaN});
    await library.database.write([book]);
    expect(await library.books.where({title: '', pages: 0, note: null}).fetch()).toEqual([book]);
    const [cats, ants, bees] = await library.books.fetch();
    expect([cats.tags, ants.tags, bees.tags, book.id]).toEqual([['pets'], [], [], 'id1']);
    expect(() => cats.tags.push('more')).toThrow();
  });

  test('JSON of any depth can be read', () => {
    const deep = '['.repeat(50_000) + ']'.repeat(50_000);
    expect(Object.isFrozen(json((value) => value).decode(deep))).toBe(true);
  });

  test('two creates of a stored row are one object and keep the columns that nobody set', async () => {
    const library = await stockedLibrary();
    const [one, other] = [aBook(library, {id: 'a', pages: 11}), aBook(library, {id: 'a', note: null})];
    await library.database.write([one, aBook(library, {id: 'd'}), other]);
    expect(other).toBe(one);
    expect(one.title).toBe('Ants');
    expect(await library.books.where({title: 'Ants', pages: 11, note: null}).fetchIds()).toEqual(['a']);
  });

  test.each([
    {moment: 'after the destruction', waits: true},
    {moment: 'while the destruction waits for its turn', waits: false},
  ])('a row made again $moment is the same object without its old values', async ({waits}) => {
    const library = await stockedLibrary();
    const book = await library.books.find('a');
    const destroyed = book.destroyPermanently();
    if (waits) {
      await destroyed;
    }
    await Promise.all([destroyed, library.database.write([aBook(library, {id: 'a', pages: 1})])]);
    expect(await library.books.where({title: '', pages: 1}).fetchFirst()).toBe(book);
  });

  test('a create survives the emptying of its table that was begun before it', async () => {
    const library = await stockedLibrary();
    const book = await library.books.find('a');
    await Promise.all([library.database.emptyTables(['Book']), library.database.write([aBook(library, {id: 'a'})])]);
    expect(await library.books.fetch()).toEqual([book]);
  });

  test('destroying wins within a list, also over a stored row that nobody has read', async () => {
    const library = await stockedLibrary();
    const book = (await library.books.find('a')).prepareDestroyPermanently();
    await library.database.write([
      book,
      aBook(library, {id: 'a'}),
      aBook(library, {id: 'b'}).prepareDestroyPermanently(),
    ]);
    await book.update((row) => (row.pages = 5));
    expect(await library.books.fetchIds()).toEqual(['c']);
  });

  test('a count raised by two handlers counts both', async () => {
    const {books, database} = await stockedLibrary();
    const raise = async () => (await books.find('a')).update((row) => (row.pages += 1));
    await Promise.all([raise(), raise()]);
    expect(await database.select(sql`SELECT pages FROM Book WHERE id = 'a'`)).toEqual([12]);
  });

  test('a failed write leaves no trace, but keeps what was prepared after it began', async () => {
    const library = await stockedLibrary();
    const book = await library.books.find('a');
    const created = aBook(library, {id: 'd'});
    control.failNextWrite();
    const failing = library.database.write([created, book.prepareUpdate((row) => (row.pages = 99))]);
    const later = book.update((row) => (row.title = 'Apes'));
    await expect(failing).rejects.toMatchObject({code: 13});
    await later;
    await library.database.write([book, created]);
    expect(await library.books.where(anyOf({title: 'Apes', pages: 10}, {id: 'd'})).fetchIds()).toEqual(['a']);
  });

  test('a change is pending only while it differs, and can be cancelled', async () => {
    const {books, database} = await stockedLibrary();
    const book = await books.find('a');
    const drawn = collect(book.observe(), ({pages}) => pages);
    expect(book.prepareUpdate((row) => (row.pages = 10)).pending).toBeUndefined();
    book.prepareUpdate((row) => (row.pages = 11));
    expect([book.pending, book.changedColumns, book.pages]).toEqual(['update', ['pages'], 11]);
    await database.cancel([book]);
    expect([book.pending, drawn]).toEqual([undefined, [10, 10]]);
  });

  test('compiler and layer refuse what could not be stored', async () => {
    const {books} = await stockedLibrary();
    const book = await books.find('a');
    // @ts-expect-error outside a fill function
    expect(() => (book.title = 'Apes')).toThrow('only inside');
    // @ts-expect-error no such column
    await expect(books.where({colour: 'red'}).fetch()).rejects.toThrow('no column');
    // @ts-expect-error not a number
    books.where(anyOf({pages: 'many'}));
    // @ts-expect-error no column, though a property
    expect(() => books.sortBy('shelf')).toThrow('no column');
    expect(() => book.prepareUpdate((row) => Object.assign(row, {pages: 1, id: 'z'}))).toThrow('id');
    expect([book.id, book.pages]).toEqual(['a', 10]);
    await expect((await openLibrary()).database.write([book])).rejects.toThrow('another database');
  });
});

describe('observers', () => {
  test('a record is told of each change and completes with its row', async () => {
    const book = await (await stockedLibrary()).books.find('a');
    const heard: unknown[] = [];
    book.observe().subscribe({next: ({pages}) => heard.push(pages), complete: () => heard.push('gone')});
    await book.update((row) => (row.pages = 11));
    await book.update((row) => (row.pages = 11));
    await book.destroyPermanently();
    expect(heard).toEqual([10, 11, 'gone']);
  });

  test('a held change shows without being written, until the row changes again', async () => {
    const {books, database} = await stockedLibrary();
    const heard = collect(books.where({id: 'a'}).observeFirst(), (found) => found?.pages);
    const book = await books.find('a');
    await database.hold([book.prepareUpdate((row) => (row.pages = 11))]);
    expect([heard, await books.where({pages: 11}).fetchCount()]).toEqual([[10, 11], 0]);
    await book.update((row) => (row.pages = 10));
    expect(heard).toEqual([10, 11, 10]);
  });

  test('a row in use is there at once for whoever asks for it by id, also while it is being written', async () => {
    const {books} = await stockedLibrary();
    const ending = (await books.find('a')).destroyPermanently();
    const heard = collect(books.where({id: 'a'}).observeFirst(), (book) => book?.pages);
    expect(heard).toEqual([10]);
    await ending;
    expect(heard).toEqual([10, undefined]);
  });

  test.each<[string, (library: Library) => Promise<unknown>]>([
    [
      'a write',
      async ({books, database}) => {
        const cats = await books.find('c');
        await database.write([cats.prepareUpdate((row) => (row.shelfId = 's3'))]);
      },
    ],
    ['a statement', ({database}) => database.run(sql`UPDATE Book SET shelf_id = 's3' WHERE id = 'c'`)],
  ])('rows read ahead are there at once for whoever asks by one text, until %s moves them', async (_, move) => {
    const library = await stockedLibrary();
    const {books, driver} = library;
    const booksOn = async (shelfId: string) => idsOf(await firstValueFrom(books.where({shelfId}).observe()));
    const shelves = () => Promise.all(['s1', 's2', 's3'].map(booksOn));
    await books.readAhead('shelfId', ['s1', 's2', 's3']);
    const read = jest.spyOn(driver, 'read');
    expect(await shelves()).toEqual(['c,b', 'a', '']);
    expect(read).not.toHaveBeenCalled();
    await move(library);
    expect(await shelves()).toEqual(['b', 'a', 'c']);
  });

  test('a write resolves when also the queries that it caused have answered', async () => {
    const {books, loans} = await stockedLibrary();
    const room = loans
      .where({id: 'l1'})
      .observeFirst()
      .pipe(
        switchMap((loan) => books.where({id: loan?.bookId}).observeFirst()),
        switchMap((book) => book?.shelf.observeFirst() ?? of(undefined)),
      );
    await firstValueFrom(room);
    const heard = collect(room, (shelf) => shelf?.room);
    await (await loans.find('l1')).update((row) => (row.bookId = 'b'));
    expect(heard.at(-1)).toBe('hall');
  });

  test('a failed first read ends the stream; a failed later one fails the write, and the others are told', async () => {
    const library = await stockedLibrary();
    await expect(firstValueFrom(library.books.where(sql`nonsense`).observe())).rejects.toMatchObject({code: 1});
    collect(library.books.where(sql`json(iif(pages = 7, '{', '1'))`).observe(), idsOf);
    const heard = collect(library.books.observe(), idsOf);
    await expect(library.database.write([aBook(library, {id: 'd', pages: 7})])).rejects.toThrow('JSON');
    expect(heard).toEqual(['c,a,b', 'c,a,b,d']);
  });

  test('closing lets a running write end, silences observers and refuses what comes later', async () => {
    const library = await openLibrary('closing.db');
    const heard = collect(library.books.observe(), idsOf);
    await library.books.fetch();
    const book = aBook(library, {id: 'a'});
    await Promise.all([library.database.write([book]), library.database.close()]);
    await expect(library.books.fetch()).rejects.toThrow('closed');
    await expect(book.update((row) => (row.pages = 1))).rejects.toThrow('closed');
    expect([heard, book.pages]).toEqual([[''], 0]);
    expect(await (await openLibrary('closing.db')).books.fetchIds()).toEqual(['a']);
  });

  test('halting lets a running write end, and begins no later one', async () => {
    const library = await openLibrary();
    const heard = collect(library.books.observe(), idsOf);
    await library.books.fetch();
    startDetached(library.database.write([aBook(library, {id: 'a'})]), 'Writing');
    const halted = library.database.halt();
    const later = library.database.write([aBook(library, {id: 'b'})]);
    await halted;
    expect(heard).toEqual(['', 'a']);
    await expect(withTimeLimit(later, 50)).rejects.toThrow('Timed out');
  });
});
