import {IN_MEMORY, openDriver} from '@/platform/sqlite';

import {boolean, json, number, string, tableSchema} from './columns';
import {belongsTo, hasMany, model} from './model';
import {openDatabase} from './open';

const readTags = (value: unknown) => (Array.isArray(value) ? value.map(String) : []);

export class ShelfModel extends model(tableSchema('Shelf', {room: string, isOpen: boolean})) {
  static associations = {Book: hasMany('shelfId')};

  get books() {
    return this.related('Book');
  }
}

export const BookSchema = tableSchema(
  'Book',
  {shelfId: string.indexed, title: string, pages: number, note: string.optional, tags: json(readTags)},
  [['shelfId', 'pages']],
);

export class BookModel extends model(BookSchema) {
  get shelf() {
    return this.related('Shelf');
  }
}

export class LoanModel extends model(tableSchema('Loan', {bookId: string.indexed, reader: string, days: number})) {
  static associations = {Book: belongsTo('bookId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    Shelf: ShelfModel;
    Book: BookModel;
    Loan: LoanModel;
  }
}

/** Three small tables, on which the tests of the record layer work. */
export async function openLibrary(path = IN_MEMORY) {
  let lastId = 0;
  const driver = await openDriver(path);
  const models = [ShelfModel, BookModel, LoanModel];
  const database = await openDatabase({name: 'library', driver, models, version: 1, generateId: () => `id${++lastId}`});
  return {
    driver,
    database,
    shelves: database.table('Shelf'),
    books: database.table('Book'),
    loans: database.table('Loan'),
  };
}
