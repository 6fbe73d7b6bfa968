import {type Driver, IN_MEMORY, openDriver} from '@/platform/sqlite';

import {boolean, json, number, string, tableSchema} from './columns';
import {belongsTo, hasMany, model} from './model';
import {openDatabase} from './open';

const readTags = (value: unknown) => (Array.isArray(value) ? value.map(String) : []);

class ShelfModel extends model(tableSchema('Shelf', {room: string, isOpen: boolean})) {
  static associations = {Book: hasMany('shelfId')};
  static staysInMemory = true;

  get books() {
    return this.related('Book');
  }
}

const BookSchema = tableSchema(
  'Book',
  {shelfId: string.indexed, title: string, pages: number, note: string.optional, tags: json(readTags)},
  [['shelfId', 'pages']],
);

export class BookModel extends model(BookSchema) {
  get shelf() {
    return this.related('Shelf');
  }
}

class LoanModel extends model(tableSchema('Loan', {bookId: string.indexed, reader: string, days: number})) {
  static associations = {Book: belongsTo('bookId'), Reader: belongsTo('reader'), Fine: hasMany('loanId')};
  static staysInMemory = true;
}

class ReaderModel extends model(tableSchema('Reader', {town: string})) {
  static associations = {Loan: hasMany('reader')};
}

class FineModel extends model(tableSchema('Fine', {loanId: string.indexed, amount: number})) {
  static associations = {Loan: belongsTo('loanId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    Shelf: ShelfModel;
    Book: BookModel;
    Loan: LoanModel;
    Reader: ReaderModel;
    Fine: FineModel;
  }
}

/** Five small tables, on which the tests of the record layer work. */
export async function openLibrary(path = IN_MEMORY) {
  return openLibraryOn(await openDriver(path));
}

export async function openLibraryOn(driver: Driver) {
  let lastId = 0;
  const models = [ShelfModel, BookModel, LoanModel, ReaderModel, FineModel];
  const database = await openDatabase({name: 'library', driver, models, version: 1, generateId: () => `id${++lastId}`});
  return {
    driver,
    database,
    shelves: database.table('Shelf'),
    books: database.table('Book'),
    loans: database.table('Loan'),
    readers: database.table('Reader'),
    fines: database.table('Fine'),
  };
}
