import {combineLatest, type ObservedValueOf, switchMap} from 'rxjs';

import type {Database} from '@/database/records/database';

import {observeDraftsForTeam} from './draft';
import {observeScheduledPostEnabled, observeScheduledPostsForTeam} from './scheduled_post';
import {observeCurrentTeamId} from './system';

export type Unsent = ObservedValueOf<ReturnType<typeof observeUnsent>>;

/** The drafts and scheduled posts of the current team, and of direct and group conversations. */
export function observeUnsent(database: Database) {
  return observeCurrentTeamId(database).pipe(
    switchMap((teamId) =>
      combineLatest({
        drafts: observeDraftsForTeam(database, teamId),
        scheduledPosts: observeScheduledPostsForTeam(database, teamId, {includeDirectChannelPosts: true}),
        canSchedule: observeScheduledPostEnabled(database),
      }),
    ),
  );
}
