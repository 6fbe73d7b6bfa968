import {type ActionResult, type FetchOptions} from '@/actions/frame';
import type {RawPropertyValue} from '@/types/property';
import type {
  RawTactora,
  RawTactoraRun,
  StatusUpdate,
  TactoraPage,
  TactoraRunMetadata,
  TactorasParams,
} from '@/types/tactora';

type RunPage = {runs: RawTactoraRun[]; hasMore: boolean};

/** Stores the run with all that belongs to it, unless told otherwise. */
// Not built yet.
export async function fetchTactoraRun(
  _serverUrl: string,
  _runId: string,
  _options?: FetchOptions,
): Promise<ActionResult<{run: RawTactoraRun}>> {
  return notBuilt;
}

// Not built yet.
export async function fetchTactoraRunMetadata(
  _serverUrl: string,
  _runId: string,
): Promise<ActionResult<{metadata: TactoraRunMetadata}>> {
  return notBuilt;
}

/** Newest first. Nothing of it is stored. */
// Not built yet.
export async function fetchFinishedRunsForChannel(
  _serverUrl: string,
  _channelId: string,
  _page = 0,
): Promise<ActionResult<RunPage>> {
  return notBuilt;
}

/** Newest first. Nothing of it is stored. */
// Not built yet.
export async function fetchTactoraRunsPageForParticipant(
  _serverUrl: string,
  _userId: string,
  _teamId: string,
  _page = 0,
): Promise<ActionResult<RunPage>> {
  return notBuilt;
}

/** The templates that runs can be started from. */
// Not built yet.
export async function fetchTactoras(
  _serverUrl: string,
  _params: TactorasParams,
): Promise<ActionResult<{data: TactoraPage<RawTactora>}>> {
  return notBuilt;
}

export type NewRun = {
  /** Empty for a channel's own checklist. */
  tactoraId: string;
  teamId: string;
  name: string;
  description: string;
  channelId?: string;
  /** For a run that gets a channel of its own. */
  createPublicRun?: boolean;
};

/** The current user becomes its owner. Its channel is known to the device, and its record stored, when this resolves. */
// Not built yet.
export async function createTactoraRun(_serverUrl: string, _run: NewRun): Promise<ActionResult<{run: RawTactoraRun}>> {
  return notBuilt;
}

// Not built yet.
export async function setOwner(_serverUrl: string, _runId: string, _ownerUserId: string): Promise<ActionResult> {
  return notBuilt;
}

/** Leave the summary out where it cannot be edited. */
// Not built yet.
export async function updateTactoraRun(
  _serverUrl: string,
  _runId: string,
  _changes: {name: string; summary?: string},
): Promise<ActionResult> {
  return notBuilt;
}

// Not built yet.
export async function postStatusUpdate(
  _serverUrl: string,
  _runId: string,
  _update: StatusUpdate,
  _place: {user_id: string; channel_id: string; team_id: string},
): Promise<ActionResult> {
  return notBuilt;
}

// Not built yet.
export async function finishRun(_serverUrl: string, _runId: string): Promise<ActionResult> {
  return notBuilt;
}

// Not built yet.
export async function fetchTactoraRunPropertyFields(_serverUrl: string, _runId: string): Promise<ActionResult> {
  return notBuilt;
}

/** The value of a "multiselect" field is its option ids, joined by commas. */
// Not built yet.
export async function updateTactoraRunPropertyValue(
  _serverUrl: string,
  _runId: string,
  _fieldId: string,
  _value: string,
  _fieldType: string,
): Promise<ActionResult<{propertyValue: RawPropertyValue}>> {
  return notBuilt;
}

const notBuilt = {error: new Error('not built yet')};
