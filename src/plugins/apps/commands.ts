import type {CommandSuggestion} from '@/types/integration';
import type {AnyChannel, AnyUser} from '@/utils/fields';

export type AppCommandSuggestion = CommandSuggestion &
  ({type?: undefined} | {type: 'user'; item?: AnyUser} | {type: 'channel'; item?: AnyChannel});

export interface AppCommandParser {
  /** The commands of apps that begin with the text. */
  getSuggestionsBase(text: string): Promise<CommandSuggestion[]>;
  isAppCommand(text: string): Promise<boolean>;
  getSuggestions(text: string): Promise<AppCommandSuggestion[]>;
}

/** None where the server has no apps. */
// Not built yet.
export function useAppCommandParser(
  _teamId: string,
  _channelId?: string,
  _rootId?: string,
): AppCommandParser | undefined {
  return undefined;
}
