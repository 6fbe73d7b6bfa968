import {type Observable, of} from 'rxjs';

import type {Database} from '@/database/records/database';

// Not built yet.
export function observeIsTactorasEnabled(_database: Database): Observable<boolean> {
  return of(false);
}

// Not built yet.
export function observeHasRunningTactoraRunsInTeam(_database: Database, _teamId: string): Observable<boolean> {
  return of(false);
}

// Not built yet.
export async function switchToGlobalTactoras(_serverUrl: string): Promise<void> {}

// Not built yet.
export async function goToParticipantTactoras(): Promise<void> {}

// Not built yet.
export function ParticipantTactoras(_props: {isTabletView?: boolean}) {
  return null;
}
