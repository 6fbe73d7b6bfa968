/*
 * Reads a command line in two passes over one ParsedCommand, which readLine changes in place. The
 * first pass finds the binding that the words name. Its form then comes from the binding, from the
 * kept forms or from the app, and the second pass reads the rest of the line against the fields of
 * that form. Expected failures are recorded in the parse as an error text. While typing, a command
 * that still lacks a subcommand is returned as it is, so that suggestions can be made for it.
 */
import {defineMessages, type IntlShape} from 'react-intl';

import {AppBindingLocations, AppFieldTypes} from '@/constants/app';
import type {Database} from '@/database/records/database';
import type {AppBinding, AppContext, AppForm} from '@/types/app';

import {getBindings, getCommandForm, setCommandForm} from '../bindings';
import {doAppFetchForm, errorTextOf} from '../calls';
import {type ParsedCommand, readLine, setError} from './grammar';

/** Where a command is typed. The team is the channel's, or else the current one. */
export type CommandPlace = {
  serverUrl: string;
  database: Database;
  intl: IntlShape;
  channelId: string;
  teamId: string;
  rootId: string;
};

const messages = defineMessages({
  noBindings: {id: 'apps.error.parser.no_bindings', defaultMessage: 'No command bindings.'},
  noForm: {id: 'apps.error.parser.missing_source', defaultMessage: 'Form has neither submit nor source.'},
  notComplete: {id: 'apps.error.parser.execute_non_leaf', defaultMessage: 'You must select a subcommand.'},
});

/** Finds the command that the line names, and reads what follows as values for its form. */
export async function parseCommand(place: CommandPlace, line: string, {isTyping = false} = {}): Promise<ParsedCommand> {
  const parse = newParse(place, line, isTyping);
  readLine(parse);
  const {binding} = parse;
  const isUnfinished = !binding || Boolean(binding.bindings?.length);
  // An error from readLine returns here, before describeUnfinished could replace its text. A lone
  // /tasks also returns here while typing, but when sent it goes on and asks for a subcommand.
  if (parse.state === 'Error' || (isTyping && isUnfinished)) {
    return parse;
  }
  if (isUnfinished) {
    setError(parse, describeUnfinished(place, parse));
    return parse;
  }
  const found = await getSubmittableForm(place, parse.location, binding);
  if ('error' in found) {
    setError(parse, found.error);
    return parse;
  }

  parse.form = found.form;
  // Markdown and read-only fields cannot be given on the line, so a flag for one counts as
  // unknown. They stay in form.fields, the list that composeCallRequest and addDefaults go by.
  parse.fields = (found.form.fields ?? []).filter(({type, readonly}) => type !== AppFieldTypes.MARKDOWN && !readonly);
  parse.state = 'StartParameter';
  // The second pass starts again at the text that the first left unfinished, so the form and
  // fields must be set before it.
  parse.i = parse.incompleteStart;
  readLine(parse);
  return parse;
}

export function getCommandBindings({serverUrl, rootId}: CommandPlace): AppBinding[] {
  return getBindings(serverUrl, AppBindingLocations.COMMAND, rootId ? 'thread' : 'channel');
}

export function contextOf({channelId, teamId, rootId}: CommandPlace, {app_id, location}: AppBinding): AppContext {
  return {app_id, location, channel_id: channelId, team_id: teamId, root_id: rootId || undefined};
}

function newParse(place: CommandPlace, line: string, isTyping: boolean): ParsedCommand {
  return {
    line,
    isTyping,
    intl: place.intl,
    state: 'Start',
    i: 0,
    incomplete: '',
    incompleteStart: 0,
    choices: getCommandBindings(place),
    location: '',
    fields: [],
    position: 0,
    hasEquals: false,
    values: new Map(),
    error: '',
  };
}

function describeUnfinished({intl}: CommandPlace, {binding, choices, line}: ParsedCommand): string {
  if (binding) {
    return intl.formatMessage(messages.notComplete);
  }
  return choices.length > 0
    ? intl.formatMessage(
        {
          id: 'apps.error.parser.no_match',
          defaultMessage: '`{command}`: No matching command found in this workspace.',
        },
        {command: line},
      )
    : intl.formatMessage(messages.noBindings);
}

/** Some commands only say where their form can be fetched. It is kept until the commands are fetched anew. */
async function getSubmittableForm(
  place: CommandPlace,
  location: string,
  binding: AppBinding,
): Promise<{form: AppForm} | {error: string}> {
  const {serverUrl, intl, channelId, rootId} = place;
  const {form, submit} = binding;
  // A submit on the binding wins over its form, whose fields are then ignored.
  if (submit) {
    return {form: {submit}};
  }
  if (form?.submit) {
    return {form};
  }
  const kind = rootId ? 'thread' : 'channel';
  // The app is told the channel and thread when it is asked, and may answer differently for each,
  // so both are part of the key.
  const key = `${channelId}-${rootId}-${location}`;
  const known = getCommandForm(serverUrl, key, kind);
  if (known) {
    return {form: known};
  }
  if (!form?.source) {
    return {error: intl.formatMessage(messages.noForm)};
  }
  const result = await doAppFetchForm(serverUrl, {...form.source, context: contextOf(place, binding)}, intl);
  // An answer without a form counts as a failure too. Nothing is kept then, so the next parse asks
  // the app again.
  if ('error' in result || !result.data.form) {
    return {error: errorTextOf('error' in result ? result.error : result.data, intl)};
  }
  setCommandForm(serverUrl, key, result.data.form, kind);
  return {form: result.data.form};
}
