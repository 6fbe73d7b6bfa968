import {fetchCommands} from '@/actions/remote/command';
import type {SlashCommand} from '@/types/integration';
import {perServer} from '@/utils/per_server';

const FRESH_FOR_MS = 60_000;

const held = perServer(() => new Map<string, {commands: SlashCommand[]; fetchedAt: number}>());

/** A team's slash commands, asked for at most once a minute. None when the server cannot be asked. */
export async function fetchTeamCommands(serverUrl: string, teamId: string): Promise<SlashCommand[]> {
  const byTeam = held.get(serverUrl);
  const known = byTeam.get(teamId);
  if (known && Date.now() - known.fetchedAt < FRESH_FOR_MS) {
    return known.commands;
  }
  const answer = await fetchCommands(serverUrl, teamId);
  if ('error' in answer) {
    return [];
  }
  byTeam.set(teamId, {commands: answer.commands, fetchedAt: Date.now()});
  return answer.commands;
}
