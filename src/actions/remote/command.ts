import {localAction, remoteAction, requestAction} from '@/actions/frame';
import type {DraftPlace} from '@/actions/local/draft_change';
import {getDraftText, restoreDraft, type UnsentMessage} from '@/actions/local/draft_text';
import {replaceInSystemList} from '@/actions/local/system';
import {setTriggerId} from '@/actions/slots';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {getTeamIdOfChannel} from '@/database/queries/channel';
import {getRunningCommands} from '@/database/queries/system';
import type {RunningCommand} from '@/database/queries/system_value';
import {startDetached} from '@/utils/detached';
import {generateId} from '@/utils/ids';
import {perServer} from '@/utils/per_server';

const {RUNNING_COMMANDS} = SYSTEM_IDENTIFIERS;

/** The ids of the commands that the session has begun. */
const begun = perServer(() => new Set<string>());

/**
 * Runs what was typed as a command, and resolves as soon as the text is noted on the device. `run` tells whether it has
 * worked. If not, or if the app ends before that is known, the text comes back into its draft.
 */
export async function runNoted(place: DraftPlace, typed: UnsentMessage, run: () => Promise<boolean>): Promise<void> {
  const {serverUrl, channelId, rootId} = place;
  const noted = {id: generateId(), channelId, rootId, draft: typed};
  begun.get(serverUrl).add(noted.id);
  await replaceInSystemList(serverUrl, RUNNING_COMMANDS, [noted.id], noted);
  const running = run().then(async (hasWorked) => {
    // If the session has ended meanwhile, the text would come to the next user.
    if (begun.get(serverUrl).delete(noted.id)) {
      await (hasWorked ? forget : giveBack)(serverUrl, noted);
    }
  });
  startDetached(running, 'Running a command');
}

/**
 * Puts the commands that ran when the app ended back into their drafts. They may have worked, so only the user can run
 * them again.
 */
export function restoreCommands(serverUrl: string) {
  return localAction('restoreCommands', serverUrl, async ({database}) => {
    const commands = await getRunningCommands(database);
    commands.forEach((noted) => startDetached(giveBack(serverUrl, noted), 'Giving back a command'));
    return {};
  });
}

/** Puts the command back into its draft once that is empty: text behind it would run as a part of the command. */
async function giveBack(serverUrl: string, noted: RunningCommand) {
  const {channelId, rootId, draft} = noted;
  const place = {serverUrl, channelId, rootId};
  // The last run of the app may have put the command back, and ended before `forget`.
  const isThere = (await getDraftText(place)).text === draft.message;
  if (isThere || (await restoreDraft(place, draft, {alone: true}))) {
    await forget(serverUrl, noted);
  }
}

function forget(serverUrl: string, {id}: RunningCommand) {
  return replaceInSystemList(serverUrl, RUNNING_COMMANDS, [id]);
}

export function executeCommand(serverUrl: string, text: string, channelId: string, rootId = '') {
  return remoteAction('executeCommand', serverUrl, async ({client, database}) => {
    const teamId = await getTeamIdOfChannel(database, channelId);
    const thread = rootId ? {root_id: rootId, parent_id: rootId} : {};
    const data = await client.executeCommand(tidyCommand(text), {channel_id: channelId, team_id: teamId, ...thread});
    if (data.trigger_id) {
      setTriggerId(serverUrl, data.trigger_id, channelId);
    }
    return {data};
  });
}

export function fetchCommands(serverUrl: string, teamId: string) {
  return requestAction(
    'fetchCommands',
    serverUrl,
    async (client) => ({commands: await client.getCommandsList(teamId)}),
    {logoutCheck: 'off'},
  );
}

/** How the command that is being typed could go on. */
export function fetchSuggestions(serverUrl: string, text: string, teamId: string, channelId: string, rootId?: string) {
  return requestAction(
    'fetchSuggestions',
    serverUrl,
    async (client) => ({
      suggestions: await client.getCommandAutocompleteSuggestionsList(text, teamId, channelId, rootId),
    }),
    {logoutCheck: 'off'},
  );
}

/** Keyboards turn the two hyphens of an option into a dash. */
function filterEmDashForCommand(text: string): string {
  return text.replaceAll('\u2014', '--');
}

function tidyCommand(text: string): string {
  const command = filterEmDashForCommand(text);
  const typedWord = /^\S*/.exec(command)?.[0] ?? '';
  const word = typedWord.toLowerCase();
  const rest = command.slice(typedWord.length);
  if (/^[\r\n]/.test(rest)) {
    return word + rest;
  }
  return `${word} ${word === '/code' ? rest.trimEnd() : rest.trim()}`;
}
