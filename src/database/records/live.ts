import {Observable, type Subscriber} from 'rxjs';

import {affects, type Change, type Changes, type ColumnSet} from './changes';
import type {Model} from './model';
import {areEqual, type Row} from './row';
import type {Question} from './selection';
import type {Turns} from './turns';

/** `read` turns the rows into what the listener receives. */
type Listener<T = unknown> = {subscriber: Subscriber<T>; read: (rows: readonly Row[]) => T; columns?: ColumnSet};
/** Told of each change of a record, and of its end. */
type RecordListener = Pick<Subscriber<Model>, 'next' | 'complete'>;
type Message = () => void;

/** Resolves when the observers that were started in answer to a message have had their first value. It never fails. */
type Aftermath = {settled?: Promise<unknown>};

/** One statement that is being observed, with its present answer. */
class LiveQuery {
  readonly listeners = new Set<Listener>();
  /** Absent until the first read has ended. */
  rows: readonly Row[] | undefined;
  started: Promise<unknown> | undefined;

  constructor(private readonly question: Question) {}

  read(): Promise<Row[]> {
    return this.question.rows();
  }

  mayChangeBy(changes: Changes): boolean {
    return this.question.watches.some((watch) => changes.mayChangeAnswer(watch));
  }

  changesNearby(changes: Changes): readonly Change[] {
    return changes.within(this.question.watches[0]);
  }

  /** Keeps the current answer, and returns a message for each listener who must hear of it. */
  take(rows: readonly Row[], nearby: readonly Change[] = []): Message[] {
    const isNew = !this.rows || !areEqual(rows, this.rows);
    this.rows = rows;
    const listeners = isNew ? [...this.listeners] : this.listenersTo(nearby);
    return listeners.map(
      ({subscriber, read}) =>
        () =>
          subscriber.next(read(rows)),
    );
  }

  private listenersTo(nearby: readonly Change[]): Listener[] {
    const listed = new Set(this.rows);
    const inList = nearby.filter(({row}) => listed.has(row));
    return [...this.listeners].filter(({columns}) => columns && inList.some((change) => affects(change, columns)));
  }
}

/** The observers of one database. */
export class LiveQueries {
  private readonly queries = new Map<string, LiveQuery>();
  private readonly recordListeners = new Map<Row, Set<RecordListener>>();
  /** Set while messages are sent: the first reads of the queries that their listeners begin to observe. */
  private starting: Array<Promise<unknown>> | undefined;

  constructor(private readonly turns: Turns) {}

  /**
   * Equal questions share one query, so only the first observer has to wait for a value, and not even that one if all
   * rows are in use.
   */
  observeQuery<T>(question: Question, read: (rows: readonly Row[]) => T, columns?: ColumnSet): Observable<T> {
    const {key} = question;
    return new Observable((subscriber) => {
      if (this.turns.isClosed) {
        return undefined;
      }
      const query = this.queries.get(key) ?? this.start(key, question);
      const listener = {subscriber, read, columns} as Listener;
      query.listeners.add(listener);
      if (query.rows) {
        subscriber.next(read(query.rows));
      } else if (query.started) {
        this.starting?.push(query.started);
      }
      return () => {
        query.listeners.delete(listener);
        if (query.listeners.size === 0 && this.queries.get(key) === query) {
          this.queries.delete(key);
        }
      };
    });
  }

  /** Emits the record at once and after each change of it. */
  observeRow(row: Row): Observable<Model> {
    return new Observable((subscriber) => {
      if (this.turns.isClosed) {
        return undefined;
      }
      const stop = this.listenTo(row, subscriber);
      subscriber.next(row.record);
      if (!row.isStored && !row.pending) {
        subscriber.complete();
      }
      return stop;
    });
  }

  /** Tells the listener of changes from now on. The returned function ends that. */
  listenTo(row: Row, listener: RecordListener): () => void {
    const listeners = this.recordListeners.get(row) ?? new Set();
    this.recordListeners.set(row, listeners.add(listener));
    return () => {
      listeners.delete(listener);
      if (listeners.size === 0) {
        this.recordListeners.delete(row);
      }
    };
  }

  /** Asks the touched queries again, then tells everybody in one go, so that React draws once. Needs a write's turn. */
  async tellOf(changes: Changes): Promise<Aftermath> {
    const touched: LiveQuery[] = [];
    const untouched: LiveQuery[] = [];
    for (const query of this.queries.values()) {
      if (query.rows && query.mayChangeBy(changes)) {
        touched.push(query);
      } else if (query.rows && query.changesNearby(changes).length > 0) {
        untouched.push(query);
      }
    }
    const answers = await Promise.allSettled(touched.map((query) => query.read()));

    const aftermath = this.send([
      ...[...touched, ...untouched].flatMap((query, place) => {
        const answer = answers.at(place);
        const rows = answer?.status === 'fulfilled' ? answer.value : query.rows;
        return query.take(rows ?? [], query.changesNearby(changes));
      }),
      ...changes.all.flatMap(({row, after}) => this.messagesAbout(row, after ? 'next' : 'complete')),
    ]);
    const failure = answers.find((answer) => answer.status === 'rejected');
    if (failure) {
      throw failure.reason;
    }
    return aftermath;
  }

  /** A screen may have drawn the prepared values that were given up. */
  tellOfReverted(rows: readonly Row[]): Aftermath {
    return this.send(rows.flatMap((row) => this.messagesAbout(row, 'next')));
  }

  /** The first read and the first answer share one turn, so no write falls between them. */
  private start(key: string, question: Question): LiveQuery {
    const query = new LiveQuery(question);
    this.queries.set(key, query);
    query.rows = question.rowsInUse();
    if (query.rows) {
      return query;
    }
    query.started = this.turns
      .read(async () => this.send(query.take(await query.read())))
      .then(
        ({settled}) => settled,
        (error: unknown) => {
          if (this.queries.get(key) === query) {
            this.queries.delete(key);
          }
          this.send(
            [...query.listeners].map(
              ({subscriber}) =>
                () =>
                  subscriber.error(error),
            ),
          );
        },
      );
    return query;
  }

  private messagesAbout(row: Row, kind: 'next' | 'complete'): Message[] {
    const listeners = this.recordListeners.get(row);
    return listeners ? [...listeners].map((subscriber) => () => subscriber[kind](row.record)) : [];
  }

  private send(messages: readonly Message[]): Aftermath {
    const outer = this.starting;
    const starting: Array<Promise<unknown>> = [];
    this.starting = starting;
    for (const message of messages) {
      if (!this.turns.isClosed) {
        message();
      }
    }
    this.starting = outer;
    return {settled: starting.length > 0 ? Promise.all(starting) : undefined};
  }
}

/** Always returns a new array: a list component does not draw the same array again. */
export function recordsOf(rows: readonly Row[]): Model[] {
  return rows.map((row) => row.record);
}

export function firstOf(rows: readonly Row[]): Model | undefined {
  return rows.at(0)?.record;
}
