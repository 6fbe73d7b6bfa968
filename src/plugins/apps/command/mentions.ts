// Suggests users and channels as values of a command, with the records that are drawn in the list.
import {defineMessages} from 'react-intl';

import {searchChannels} from '@/actions/remote/channel_listing';
import {searchUsers} from '@/actions/remote/user';
import {COMMAND_SUGGESTION_CHANNEL, COMMAND_SUGGESTION_USER} from '@/constants/app';
import type {CommandSuggestion} from '@/types/integration';
import type {AnyChannel, AnyUser} from '@/utils/fields';

import type {CommandPlace} from './parse';

/** Suggested users and channels carry their record, so that they can be drawn with it. */
export type AppCommandSuggestion = CommandSuggestion &
  ({type?: undefined} | {type: 'user'; item?: AnyUser} | {type: 'channel'; item?: AnyChannel});

const messages = defineMessages({
  noChannel: {id: 'apps.suggestion.no_channel', defaultMessage: 'No channel found'},
  noUser: {id: 'apps.suggestion.no_user', defaultMessage: 'No user found'},
});

const EMPTY = {Complete: '', Suggestion: '', Description: '', Hint: '', IconData: ''};

export async function suggestUsers(
  {serverUrl, intl, teamId, channelId}: CommandPlace,
  term: string,
): Promise<AppCommandSuggestion[]> {
  const answer = await searchUsers(serverUrl, term, teamId, channelId);
  const found = 'error' in answer ? [] : [...answer.users.users, ...(answer.users.out_of_channel ?? [])];
  return found.length > 0
    ? found.map((user) => ({...EMPTY, Complete: `@${user.username}`, type: COMMAND_SUGGESTION_USER, item: user}))
    : [{...EMPTY, Description: intl.formatMessage(messages.noUser)}];
}

export async function suggestChannels(
  {serverUrl, intl, teamId}: CommandPlace,
  term: string,
): Promise<AppCommandSuggestion[]> {
  const answer = await searchChannels(serverUrl, term, teamId);
  const found = 'error' in answer ? [] : answer.channels;
  return found.length > 0
    ? found.map((channel) => ({
        ...EMPTY,
        Complete: `~${channel.name}`,
        type: COMMAND_SUGGESTION_CHANNEL,
        item: channel,
      }))
    : [{...EMPTY, Description: intl.formatMessage(messages.noChannel)}];
}

/** Suggests users or channels for the last word of a text. Gives undefined when that begins with neither @ nor ~. */
export async function suggestMentions(
  place: CommandPlace,
  text: string,
  quote: string,
): Promise<AppCommandSuggestion[] | undefined> {
  const start = text.lastIndexOf(' ') + 1;
  const word = text.slice(start);
  const search = word.startsWith('@') ? suggestUsers : /^~(?!~)/.test(word) ? suggestChannels : undefined;
  const found = await search?.(place, word.slice(1));
  // "No user found" has nothing to complete, so the typed text stays.
  return found?.map((row) => (row.Complete ? {...row, Complete: quote + text.slice(0, start) + row.Complete} : row));
}
