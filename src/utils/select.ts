import {distinctUntilChanged, map, type Observable} from 'rxjs';

/** One plain value out of a stream, told only when it changes. */
export function select<T, Value>(source: Observable<T>, read: (value: T) => Value): Observable<Value> {
  return source.pipe(map(read), distinctUntilChanged());
}
