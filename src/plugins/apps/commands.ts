import type {IntlShape} from 'react-intl';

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

/** Runs the text if it is a command of an app: `error` tells why it could not. Nothing for any other text. */
// Not built yet.
export async function executeAppCommand(
  _place: {serverUrl: string; channelId: string; rootId?: string},
  _text: string,
  _intl: IntlShape,
): Promise<{error?: string} | undefined> {
  return undefined;
}
