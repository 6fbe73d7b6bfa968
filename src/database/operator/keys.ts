import {isId} from './input';

// Row ids made of other ids. They are stored on people's devices and must never change.

export function generateGroupAssociationId(groupId: string, ownerId: string): string {
  return `${groupId}-${ownerId}`;
}

export function customProfileAttributeId(fieldId: string, userId: string): string {
  return `${fieldId}-${userId}`;
}

/** Nothing when a part is missing: such a record cannot be stored. */
export function joinIds(...parts: unknown[]): string | undefined {
  return parts.every(isId) ? parts.join('-') : undefined;
}

export function buildChannelMembershipKey(member: {channel_id: string; user_id: string}) {
  return joinIds(member.channel_id, member.user_id);
}

export function buildMyChannelKey(member: {channel_id: string}) {
  return member.channel_id;
}

export function buildTeamMembershipKey(member: {team_id: string; user_id: string}) {
  return joinIds(member.team_id, member.user_id);
}

// The keys of rows whose ids are generated: the same for a record and for the row stored from it.

export function buildAppInfoKey(info: {version_number: string} | {versionNumber: string}) {
  return 'versionNumber' in info ? info.versionNumber : info.version_number;
}

export function buildPreferenceKey({category, name}: {category: string; name: string}) {
  return `${category}-${name ?? ''}`;
}

export function buildTeamSearchHistoryKey(search: ({team_id: string} | {teamId: string}) & {term: string}) {
  return `${'teamId' in search ? search.teamId : search.team_id}-${search.term}`;
}
