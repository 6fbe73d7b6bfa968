import {combineLatest, map, type Observable} from 'rxjs';

import {Preferences} from '@/constants/preference';
import type {TeamModel} from '@/database/models/team';
import {queryPreferencesByCategoryAndName} from '@/database/queries/preference';
import {queryJoinedTeams} from '@/database/queries/team';
import type {Database} from '@/database/records/database';

/** The user's teams as they have arranged them. The others follow by name, in the order of the device's language. */
export function observeMyOrderedTeams(database: Database): Observable<TeamModel[]> {
  return combineLatest([
    queryJoinedTeams(database).observe(['displayName']),
    queryPreferencesByCategoryAndName(database, Preferences.CATEGORIES.TEAMS_ORDER).observeFirst(),
  ]).pipe(
    map(([teams, order]) => {
      const ids = order?.value.split(',') ?? [];
      const place = ({id}: TeamModel) => (ids.includes(id) ? ids.indexOf(id) : ids.length);
      const name = ({displayName}: TeamModel) => displayName.toLocaleLowerCase();
      return [...teams].sort((one, other) => place(one) - place(other) || name(one).localeCompare(name(other)));
    }),
  );
}
