import {distinctUntilChanged, map, type Observable} from 'rxjs';

import {observeSystemText} from '@/database/queries/system_value';
import type {Database} from '@/database/records/database';
import {isMinimumServerVersion} from '@/utils/server_version';

/** Whether the server's plugin is new enough for conversations with agents. */
export function observeIsAgentsEnabled(database: Database): Observable<boolean> {
  return observeSystemText(database, 'AGENTS_VERSION').pipe(
    map((version) => version !== '' && isMinimumServerVersion(version, 1, 4, 0)),
    distinctUntilChanged(),
  );
}
