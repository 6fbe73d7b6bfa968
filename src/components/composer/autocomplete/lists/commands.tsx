import {fetchSuggestions} from '@/actions/remote/command';
import {fetchTeamCommands} from '@/actions/remote/team_commands';
import {ChannelItem} from '@/components/channel_row';
import {UserItem} from '@/components/user/user_item';
import {COMMAND_SUGGESTION_CHANNEL, COMMAND_SUGGESTION_USER} from '@/constants/app';
import {useServerUrl} from '@/database/server_context';
import {type AppCommandSuggestion, useAppCommandParser} from '@/plugins/apps/commands';
import type {CommandSuggestion, SlashCommand} from '@/types/integration';
import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';

import {SlashSuggestionItem} from '../command_row';
import {filled, type Scope, type Section} from '../suggestion';
import {TYPING_PAUSE_MS, useServerSearch} from '../use_server_search';
import type {TypedText} from '../use_typed_text';

/** Commands that the server offers, but that have nothing to do in this app. */
const UNSUPPORTED_TRIGGERS = ['collapse', 'expand', 'logout', 'search', 'settings', 'shortcuts'];

/** The commands that fit the first word of a text, and after it what the server suggests for their arguments. */
export function useCommandSuggestions(text: TypedText, scope: Scope, isOn: boolean): Section[] {
  const {teamId, channelId = '', rootId} = scope;
  const serverUrl = useServerUrl();
  const parser = useAppCommandParser(teamId, channelId, rootId);
  const {word, line} = splitCommand(isOn && channelId ? text.command : undefined);

  const {result: teamCommands = []} = useDelayedSearch({
    term: word && teamId,
    waitMs: 0,
    search: (id) => fetchTeamCommands(serverUrl, id),
  });
  const {found, isLoading} = useServerSearch(line, async (wanted) => {
    const answer = await fetchSuggestions(serverUrl, wanted, teamId, channelId, rootId);
    return 'error' in answer ? undefined : answer.suggestions;
  });

  if (word) {
    const appCommands = scope.withoutApps ? undefined : parser?.getSuggestionsBase(word);
    const commands = [...(appCommands ?? []), ...filterCommands(word.slice(1), teamCommands)];
    return toSections(
      text,
      commands.sort((a, b) => (a.Suggestion < b.Suggestion ? -1 : 1)),
    );
  }
  return line ? toSections(text, isLoading ? continuing(line, found) : found) : [];
}

/** Suggests how an app's command can go on, as the app describes it. */
export function useAppCommandSuggestions(text: TypedText, scope: Scope, isOn: boolean): Section[] {
  const parser = useAppCommandParser(scope.teamId, scope.channelId, scope.rootId);
  const {line} = splitCommand(isOn && parser && scope.channelId ? text.command : undefined);
  const {result = [], isLoading} = useDelayedSearch({
    term: line,
    source: parser,
    waitMs: TYPING_PAUSE_MS,
    search: async (wanted) => (parser?.isAppCommand(wanted) ? parser.getSuggestions(wanted) : []),
  });
  return line ? toSections(text, isLoading ? continuing(line, result) : result, 'app_slash_suggestion.list') : [];
}

function splitCommand(command: string | undefined): {word?: string; line?: string} {
  return command?.includes(' ') ? {line: command} : {word: command};
}

function filterCommands(prefix: string, commands: SlashCommand[]): CommandSuggestion[] {
  return commands
    .filter(({trigger, auto_complete}) => auto_complete && !UNSUPPORTED_TRIGGERS.includes(trigger))
    .filter(({trigger, display_name}) => trigger.startsWith(prefix) || display_name.startsWith(prefix))
    .map((command) => ({
      Complete: command.trigger,
      Suggestion: `/${command.trigger}`,
      Hint: command.auto_complete_hint,
      Description: command.auto_complete_desc,
      IconData: command.icon_url || command.autocomplete_icon_data || '',
    }));
}

/** Taking a suggestion replaces the whole text, so outdated ones that would lose something typed since are dropped. */
function continuing(line: string, suggestions: AppCommandSuggestion[]) {
  return suggestions.filter(({Complete}) => `/${Complete}`.startsWith(line));
}

function toSections(
  text: TypedText,
  entries: AppCommandSuggestion[],
  testID = 'autocomplete.slash_suggestion.flat_list',
): Section[] {
  const suggestions = entries.map((entry, index) => ({
    key: `${index} ${entry.Complete}`,
    view: viewOf(entry),
    isTall: !entry.type,
    // `Hint` names what a command still wants, such as a person.
    isComplete: (text.value.includes(' ') || !entry.Hint) && `/${entry.Complete}`.trim() === text.value.trim(),
    take: () => text.replaceAll(`/${entry.Complete} `),
  }));
  return filled([{key: 'commands', testID, suggestions: suggestions.filter(({view}) => view)}]);
}

function viewOf(entry: AppCommandSuggestion) {
  switch (entry.type) {
    case COMMAND_SUGGESTION_USER:
      return entry.item && <UserItem user={entry.item} testID='autocomplete.slash_suggestion.at_mention_item' />;
    case COMMAND_SUGGESTION_CHANNEL:
      return (
        entry.item && (
          <ChannelItem
            channel={entry.item}
            isOnCenterBg
            showChannelName
            testID='autocomplete.slash_suggestion.channel_mention_item'
          />
        )
      );
    default:
      return <SlashSuggestionItem suggestion={entry} />;
  }
}
