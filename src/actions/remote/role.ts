import {type ActionResult, type FetchOptions, remoteAction} from '@/actions/frame';
import {ADMINISTRATION, hasEventSince} from '@/actions/turns';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {General} from '@/constants/general';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {queryRoles} from '@/database/queries/role';
import type {Model} from '@/database/records/model';
import {orSynchronise} from '@/managers/websocket/resync';
import {preciseNow} from '@/platform/time';
import type {RawRole} from '@/types/role';
import {chunk, unique} from '@/utils/lists';

type Roles = {roles: RawRole[]};
type RoleHolder = {roles: string};

/**
 * Fetches the roles that are not stored, and gives only these. With `force` it fetches all, and every stored role as
 * well: an event may give the user one of them.
 */
export function fetchRolesIfNeeded(
  serverUrl: string,
  names: readonly string[],
  {fetchOnly, force, groupLabel}: FetchOptions & {force?: boolean} = {},
): Promise<ActionResult<Roles>> {
  return remoteAction('fetchRolesIfNeeded', serverUrl, async ({client, database, operator}) => {
    const stored = (await queryRoles(database).fetch()).map(({name}) => name);
    const wanted = force ? unique([...names, ...stored]) : names.filter((name) => !stored.includes(name));
    const ask = async (): Promise<RawRole[]> => {
      const askedAt = preciseNow();
      const answers = await Promise.all(
        chunk(wanted, General.MAX_GET_ROLES_BY_NAMES).map((some) => client.getRolesByNames(some, groupLabel)),
      );
      // An event that tells of other permissions may be newer than the answer.
      return hasEventSince(serverUrl, ADMINISTRATION, askedAt) ? ask() : answers.flat();
    };
    const roles = wanted.length > 0 ? await orSynchronise(serverUrl, ask) : [];
    if (!fetchOnly && roles.length > 0) {
      await operator.handleRole({roles, prepareRecordsOnly: false});
    }
    return {roles};
  });
}

/** Like `fetchRolesIfNeeded`, for all roles that a user and memberships name. */
export function fetchRoles(
  serverUrl: string,
  teamMemberships: readonly RoleHolder[] = [],
  channelMemberships: readonly RoleHolder[] = [],
  user?: RoleHolder,
  {force, groupLabel}: {force?: boolean; groupLabel?: RequestGroupLabel} = {},
): Promise<ActionResult<Roles>> {
  const names = [user, ...teamMemberships, ...channelMemberships].flatMap((holder) => holder?.roles.split(' ') ?? []);
  return fetchRolesIfNeeded(serverUrl, unique(names).filter(Boolean), {force, groupLabel});
}

/** Fetches and prepares roles that are not stored. Each text holds names separated by spaces. None after a failure. */
export async function fetchRolesModels(serverUrl: string, ...texts: string[]): Promise<Model[]> {
  const names = unique(texts.flatMap((text) => text.split(' '))).filter(Boolean);
  const result = await fetchRolesIfNeeded(serverUrl, names, {fetchOnly: true});
  if ('error' in result || result.roles.length === 0) {
    return [];
  }
  return getServerDatabaseAndOperator(serverUrl).operator.handleRole({roles: result.roles, prepareRecordsOnly: true});
}
