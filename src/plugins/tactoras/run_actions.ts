import {type FetchOptions, remoteAction, requestAction} from '@/actions/frame';
import {fetchMyChannel} from '@/actions/remote/channel';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {TACTORA_RUN_FINISHED} from '@/constants/tactora';
import {getMyChannel} from '@/database/queries/channel';
import {getCurrentUserId} from '@/database/queries/system';
import type {StatusUpdate, TactoraRunsParams, TactorasParams} from '@/types/tactora';

import {createOnce} from './create_once';
import {getTactoraRunById} from './queries';
import {fetchAndStoreRun, inTurn, storeProperties, storeRuns} from './storing';

const NEWEST = {per_page: PER_PAGE_DEFAULT, sort: 'create_at', direction: 'desc'} as const;

/** Fetches the run with its checklists, and stores them unless `fetchOnly` is set. */
export function fetchTactoraRun(serverUrl: string, runId: string, {fetchOnly, groupLabel}: FetchOptions = {}) {
  if (fetchOnly) {
    return requestAction('fetchTactoraRun', serverUrl, async (client) => ({
      run: await client.fetchTactoraRun(runId, groupLabel),
    }));
  }
  return inTurn(serverUrl, () =>
    remoteAction('fetchTactoraRun', serverUrl, async ({client}) => ({
      run: await fetchAndStoreRun(serverUrl, client, runId),
    })),
  );
}

export function fetchTactoraRunMetadata(serverUrl: string, runId: string) {
  return requestAction('fetchTactoraRunMetadata', serverUrl, async (client) => ({
    metadata: await client.fetchTactoraRunMetadata(runId),
  }));
}

/** The newest runs come first. They are not stored. */
export function fetchFinishedRunsForChannel(serverUrl: string, channelId: string, page = 0) {
  const params = {channel_id: channelId, statuses: [TACTORA_RUN_FINISHED]};
  return fetchPage('fetchFinishedRunsForChannel', serverUrl, page, params);
}

/** The newest runs come first. They are not stored. */
export function fetchTactoraRunsPageForParticipant(serverUrl: string, userId: string, teamId: string, page = 0) {
  const params = {participant_id: userId, team_id: teamId};
  return fetchPage('fetchTactoraRunsPageForParticipant', serverUrl, page, params);
}

/** The templates that runs can be started from. */
export function fetchTactoras(serverUrl: string, params: TactorasParams) {
  return requestAction('fetchTactoras', serverUrl, async (client) => ({data: await client.fetchTactoras(params)}));
}

export type NewRun = {
  /** Empty for a checklist that comes from no template. */
  tactoraId: string;
  teamId: string;
  name: string;
  description: string;
  channelId?: string;
  /** Whether the run's new channel is public. Only for a run without `channelId`. */
  createPublicRun?: boolean;
};

/** Creates a run that the current user owns. When this resolves, the run is stored, and so is its new channel. */
export function createTactoraRun(serverUrl: string, newRun: NewRun) {
  return inTurn(serverUrl, () =>
    remoteAction('createTactoraRun', serverUrl, async ({client, database}) => {
      const {tactoraId, teamId, name, description, channelId, createPublicRun} = newRun;
      const ownerId = await getCurrentUserId(database);
      const run = await createOnce(serverUrl, [newRun], {
        list: async () => (await client.fetchTactoraRuns({team_id: teamId, participant_id: ownerId, ...NEWEST})).items,
        isIt: (other) => other.name === name && other.tactora_id === tactoraId,
        create: () =>
          client.createTactoraRun(tactoraId, ownerId, teamId, name, description, channelId, createPublicRun),
      });
      await storeRuns(serverUrl, [run]);
      if (!(await getMyChannel(database, run.channel_id))) {
        // The run has been created even if fetching its channel fails.
        await fetchMyChannel(serverUrl, run.channel_id);
      }
      return {run};
    }),
  );
}

export function setOwner(serverUrl: string, runId: string, ownerUserId: string) {
  return inTurn(serverUrl, () =>
    remoteAction('setOwner', serverUrl, async ({client, database}) => {
      await client.setOwner(runId, ownerUserId);
      const run = await getTactoraRunById(database, runId);
      await run?.update((row) => {
        row.ownerUserId = ownerUserId;
      });
      return {};
    }),
  );
}

/**
 * Changes a run's name, its summary or both. The server needs a name: if that is not changed, it is sent as the server
 * has it.
 */
export function updateTactoraRun(serverUrl: string, runId: string, changes: {name?: string; summary?: string}) {
  return inTurn(serverUrl, () =>
    remoteAction('updateTactoraRun', serverUrl, async ({client, database}) => {
      const {name = (await client.fetchTactoraRun(runId)).name, summary} = changes;
      await client.patchTactoraRun(runId, {name, summary});
      const run = await getTactoraRunById(database, runId);
      await run?.update((row) => {
        row.name = name;
        row.summary = summary ?? row.summary;
      });
      return {};
    }),
  );
}

export function postStatusUpdate(
  serverUrl: string,
  runId: string,
  update: StatusUpdate,
  place: {user_id: string; channel_id: string; team_id: string},
) {
  return requestAction('postStatusUpdate', serverUrl, async (client) => {
    await createOnce(serverUrl, [runId, update], {
      list: async () => (await client.fetchTactoraRun(runId)).status_posts ?? [],
      isIt: async ({id}) => (await client.getPost(id)).message === update.message.trim(),
      create: () => client.postStatusUpdate(runId, update, place),
    });
    return {};
  });
}

export function finishRun(serverUrl: string, runId: string) {
  return requestAction('finishRun', serverUrl, async (client) => {
    await client.finishRun(runId);
    return {};
  });
}

export function fetchTactoraRunPropertyFields(serverUrl: string, runId: string) {
  return inTurn(serverUrl, () =>
    remoteAction('fetchTactoraRunPropertyFields', serverUrl, async ({client, operator}) => {
      const [fields, values] = await Promise.all([
        client.fetchRunPropertyFields(runId),
        client.fetchRunPropertyValues(runId),
      ]);
      await storeProperties(operator, fields, values);
      return {};
    }),
  );
}

/** The value of a "multiselect" field is its option ids, joined by commas. */
export function updateTactoraRunPropertyValue(
  serverUrl: string,
  runId: string,
  fieldId: string,
  value: string,
  fieldType: string,
) {
  return inTurn(serverUrl, () =>
    remoteAction('updateTactoraRunPropertyValue', serverUrl, async ({client, operator}) => {
      const propertyValue = await client.setRunPropertyValue(runId, fieldId, value, fieldType);
      await storeProperties(operator, [], [propertyValue]);
      return {propertyValue};
    }),
  );
}

function fetchPage(name: string, serverUrl: string, page: number, params: TactoraRunsParams) {
  return requestAction(name, serverUrl, async (client) => {
    const answer = await client.fetchTactoraRuns({page, ...params, ...NEWEST});
    return {runs: answer.items, hasMore: answer.has_more};
  });
}
