/*
 * Offers completions for the commands that apps add to a server, and runs a finished command. The
 * hook ties the suggestion functions to one place, made of server, database, channel, team and
 * thread. Running a command passes through fixed stages: load the bindings, recognise the command,
 * parse it, add defaults, look for missing fields, compose the request and submit it. The first
 * stage that fails ends the run with an `error` text, and undefined means that the text is no app
 * command at all.
 */
import {useMemo} from 'react';
import {defineMessages, type IntlShape, useIntl} from 'react-intl';

import {useObserved} from '@/database/hooks';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getTeamIdOfChannel} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import type {AppCallRequest} from '@/types/app';
import type {CommandSuggestion} from '@/types/integration';
import {startDetached} from '@/utils/detached';

import {ensureBindings, isAppsEnabled, observeAllBindings} from './bindings';
import {doAppSubmit, errorTextOf, routeCallReply} from './calls';
import type {AppCommandSuggestion} from './command/mentions';
import {type CommandPlace, parseCommand} from './command/parse';
import {isAppCommand, suggestCommands, suggestContinuations} from './command/suggestions';
import {addDefaults, composeCallRequest, getMissingFields} from './command/values';

export type {AppCommandSuggestion};

interface AppCommandParser {
  /** The commands of apps that begin with the text. */
  getSuggestionsBase(text: string): CommandSuggestion[];
  isAppCommand(text: string): boolean;
  getSuggestions(text: string): Promise<AppCommandSuggestion[]>;
}

const messages = defineMessages({
  noSubmit: {id: 'apps.error.parser.missing_submit', defaultMessage: 'No submit call in binding or form.'},
});

/** Undefined where the server has no apps. The parser is a new one whenever the server has sent the commands anew. */
export function useAppCommandParser(teamId: string, channelId = '', rootId = ''): AppCommandParser | undefined {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  // A place with a root post uses the bindings for threads, the same choice that
  // `executeAppCommand` makes.
  const kind = rootId ? 'thread' : 'channel';
  const offer = useObserved(() => observeAllBindings(serverUrl, kind), [serverUrl, kind]);
  // `offer` is only tested for being there and is not passed on to the suggestion functions. It
  // must stay in the dependency list, or the parser would keep its identity after the bindings
  // change.
  return useMemo(() => {
    const place = {serverUrl, database, intl, channelId, teamId, rootId};
    return offer
      ? {
          getSuggestionsBase: (text) => suggestCommands(place, text),
          isAppCommand: (text) => isAppCommand(place, text),
          getSuggestions: (text) => suggestContinuations(place, text),
        }
      : undefined;
  }, [offer, serverUrl, database, intl, channelId, teamId, rootId]);
}

/** Runs the text if it is a command of an app. `error` tells why it failed. Any other text gives undefined. */
export async function executeAppCommand(
  {serverUrl, channelId, rootId = ''}: {serverUrl: string; channelId: string; rootId?: string},
  text: string,
  intl: IntlShape,
): Promise<{error?: string} | undefined> {
  if (!(await isAppsEnabled(serverUrl))) {
    return undefined;
  }
  // This has to finish before `isAppCommand`, which answers synchronously and so can only go by
  // bindings that are already loaded.
  await ensureBindings(serverUrl, channelId, rootId ? 'thread' : 'channel');
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const teamId = await getTeamIdOfChannel(database, channelId);
  const place = {serverUrl, database, intl, channelId, teamId, rootId};
  if (!isAppCommand(place, text)) {
    return undefined;
  }
  // Trimming keeps a final space or newline out of the last value: `/task create ` is parsed as
  // `/task create`.
  const composed = await composeSubmitRequest(place, text.trimEnd());
  if ('error' in composed) {
    return composed;
  }
  const {request} = composed;
  const result = await doAppSubmit(serverUrl, request, intl);
  if ('error' in result) {
    return {error: errorTextOf(result.error, intl)};
  }
  // The command counts as done once the app has accepted it. Showing the answer goes on in the
  // background, so a failure there does not become an `error` of the command.
  startDetached(
    routeCallReply(serverUrl, result.data, request.context, intl),
    "Showing the answer to an app's command",
  );
  return {};
}

/**
 * Gives either a request or a text for the user, and sends no submit call itself. The caller tells
 * the two apart by whether `error` is present.
 */
async function composeSubmitRequest(
  place: CommandPlace,
  line: string,
): Promise<{request: AppCallRequest} | {error: string}> {
  const {intl} = place;
  const parse = await parseCommand(place, line);
  if (parse.state === 'Error') {
    return {
      error: intl.formatMessage(
        {id: 'apps.error.parser', defaultMessage: 'Parsing error: {error}'},
        {error: parse.error},
      ),
    };
  }
  // Defaults must be in place before the check for missing fields. Otherwise a required field that
  // has a default would be reported as missing.
  await addDefaults(place, parse);
  // Fields are named by their label, or by their name when the label is empty. Two missing fields
  // are joined into one message, as in `title, assignee`.
  const missing = getMissingFields(parse).map(({label, name}) => label || name);
  if (missing.length > 0) {
    return {
      error: intl.formatMessage(
        {id: 'apps.error.command.field_missing', defaultMessage: 'Required fields missing: `{fieldName}`.'},
        {fieldName: missing.join(', ')},
      ),
    };
  }
  return parse.form?.submit
    ? composeCallRequest(place, parse, parse.form.submit)
    : {error: intl.formatMessage(messages.noSubmit)};
}
