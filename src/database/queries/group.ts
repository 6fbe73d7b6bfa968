import {QX_TABLES} from '@/constants/database';
import {has, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

import {containing} from './search_words';

const {GROUP, GROUP_CHANNEL, GROUP_MEMBERSHIP, GROUP_TEAM} = QX_TABLES.SERVER;

/** The groups with the term anywhere in their name. */
export function queryGroupsByName(database: Database, term: string) {
  return database.table(GROUP).where({name: containing(term)});
}

export function queryGroupsByNameInTeam(database: Database, term: string, teamId: string) {
  return queryGroupsByName(database, term).where(has(queryGroupTeamForTeam(database, teamId)));
}

export function queryGroupsByNameInChannel(database: Database, term: string, channelId: string) {
  return queryGroupsByName(database, term).where(has(queryGroupChannelForChannel(database, channelId)));
}

export function queryGroupsByNames(database: Database, names: readonly string[]) {
  return database.table(GROUP).where({name: oneOf(names)});
}

function queryGroupChannelForChannel(database: Database, channelId: string) {
  return database.table(GROUP_CHANNEL).where({channelId});
}

export function queryGroupMembershipForMember(database: Database, userId: string) {
  return database.table(GROUP_MEMBERSHIP).where({userId});
}

function queryGroupTeamForTeam(database: Database, teamId: string) {
  return database.table(GROUP_TEAM).where({teamId});
}
