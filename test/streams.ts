import {firstValueFrom, type Observable} from 'rxjs';

/** Listens for the rest of the test, and gives the growing list of what was emitted as soon as it has one entry. */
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
