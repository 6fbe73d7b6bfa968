import {firstValueFrom, type Observable} from 'rxjs';

/** Listens for the rest of the test. Returns the growing list of values as soon as the first has come. */
export async function emissionsOf<T>(stream: Observable<T>): Promise<T[]> {
  const values: T[] = [];
  stream.subscribe((value) => values.push(value));
  await firstValueFrom(stream);
  return values;
}

/** The ids of the rows that a stream emits first. */
export async function firstIdsOf(stream: Observable<ReadonlyArray<{id: string}>>): Promise<string[]> {
  return (await firstValueFrom(stream)).map(({id}) => id);
}
