import {type Observable, of} from 'rxjs';

/** Whether the server has agents to offer. Whether it has a version of the plugin for a chat is told in `queries.ts`. */
// Not built yet.
export function observeIsAgentsEnabled(_serverUrl: string): Observable<boolean> {
  return of(false);
}
