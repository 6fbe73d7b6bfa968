import type {Editable, Model, PropertyOf} from './model';
import type {Query} from './query';
import type {Selection} from './selection';
import {sql, type Sql, type Value} from './sql';

type Plain = Value | boolean;

/** A condition on one column that is more than "equals this value". */
export class Test<T extends Plain = Plain> {
  constructor(
    readonly on: (column: Sql) => Sql,
    /** All values that pass, where they can be listed. */
    readonly values?: readonly T[],
  ) {}
}

export class AnyOf<M extends Model> {
  constructor(readonly conditions: ReadonlyArray<Condition<M>>) {}
}

export class Has {
  constructor(readonly selection: Selection) {}
}

/** A JSON column is compared as its text, and a column of certain texts with any text. */
type Comparable<T> = unknown extends T ? string : T extends number | boolean | null ? T : string;

/** Holds when every named column has its value or passes its test. No row has the value `undefined`. */
export type Match<M extends Model> = {
  [P in PropertyOf<M>]?: Comparable<Editable<M>[P]> | Test<Comparable<Editable<M>[P]>>;
};

export type Condition<M extends Model> = Match<M> | AnyOf<M> | Has | Sql;

export function anyOf<M extends Model>(...conditions: Array<Condition<NoInfer<M>>>): AnyOf<M> {
  return new AnyOf(conditions);
}

/** The row is linked, by an association of the two models, to at least one row of the query. */
export function has<M extends Model>(query: Query<M>): Has {
  return new Has(query.selection);
}

export function isEqual(column: Sql, value: Value): Sql {
  return value === null ? sql`${column} IS NULL` : sql`${column} = ${value}`;
}

export const not = <T extends Plain>(value: T) => new Test<T>((column) => sql`${column} IS NOT ${value}`);
export const above = (limit: number) => new Test<number>((column) => sql`${column} > ${limit}`);
export const atLeast = (limit: number) => new Test<number>((column) => sql`${column} >= ${limit}`);
export const below = (limit: number) => new Test<number>((column) => sql`${column} < ${limit}`);

/** Includes both ends. */
export function between(lowest: number, highest: number): Test<number> {
  return new Test((column) => sql`${column} BETWEEN ${lowest} AND ${highest}`);
}

export function oneOf<T extends string | number>(values: readonly T[]): Test<T> {
  const list = [...values];
  return new Test((column) => sql`${column} IN ${list}`, list);
}

/** Unlike SQL's NOT IN, it lets null pass. */
export function noneOf<T extends string | number>(values: readonly T[]): Test<T> {
  const isAny = oneOf(values);
  return new Test((column) => sql`(${isAny.on(column)}) IS NOT TRUE`);
}

/** "%" stands for any text and "_" for any one character. Case is ignored in ASCII letters only. */
export const like = (pattern: string) => new Test<string>((column) => sql`${column} LIKE ${pattern}`);
