import {remoteAction, requestAction} from '@/actions/frame';
import {setTriggerId} from '@/actions/slots';
import {getTeamIdOfChannel} from '@/database/queries/channel';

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
