/*
 * Offers ways to go on with a command that is being typed. suggestContinuations parses the line,
 * suggest chooses by the state in which parsing ended, and suggestValues by the type of the field.
 * Their rows complete only the unfinished piece, and suggestContinuations puts the line up to
 * incompleteStart in front. An empty Complete marks a row that leaves the line alone, so a row
 * that should change the text needs a filled one. The first word is handled apart, by
 * suggestCommands and isAppCommand, without parsing.
 */
import {defineMessages} from 'react-intl';

import {AppFieldTypes, COMMAND_SUGGESTION_ERROR} from '@/constants/app';
import type {AppBinding, AppField} from '@/types/app';
import type {CommandSuggestion} from '@/types/integration';

import {doAppLookup, errorTextOf} from '../calls';
import {filterEmptyOptions} from '../cleaning';
import type {ParsedCommand} from './grammar';
import {type AppCommandSuggestion, suggestChannels, suggestMentions, suggestUsers} from './mentions';
import {type CommandPlace, getCommandBindings, parseCommand} from './parse';
import {composeCallRequest, getMissingFields} from './values';

const messages = defineMessages({
  listEnd: {id: 'apps.suggestion.list_end', defaultMessage: 'End list'},
  listNext: {id: 'apps.suggestion.list_next', defaultMessage: 'Add new element'},
  listStart: {id: 'apps.suggestion.list_start', defaultMessage: 'Start building a list'},
  lookupError: {id: 'apps.suggestion.dynamic.error', defaultMessage: 'Dynamic select error'},
  noData: {id: 'apps.suggestion.no_dynamic', defaultMessage: 'No data was returned for dynamic suggestions'},
  noMatch: {id: 'apps.suggestion.no_suggestion', defaultMessage: 'No matching suggestions.'},
  noOption: {id: 'apps.suggestion.no_static', defaultMessage: 'No matching options.'},
  parserError: {id: 'apps.suggestion.errors.parser_error', defaultMessage: 'Parsing error'},
});

/** The commands that begin with the text, which has no space yet. */
export function suggestCommands(place: CommandPlace, text: string): CommandSuggestion[] {
  const typed = text.toLowerCase();
  return getCommandBindings(place)
    .map((binding) => suggestBinding(binding, withSlash(binding.label)))
    .filter(({Suggestion}) => Suggestion.startsWith(typed));
}

export function isAppCommand(place: CommandPlace, text: string): boolean {
  // The first word has to be the whole label, slash included: /task does not count as /tasks,
  // while "/tasks list" does.
  const word = /^\S*/.exec(text)?.[0].toLowerCase();
  return getCommandBindings(place).some(({label}) => withSlash(label) === word);
}

/** Suggests how a command can go on. Each suggestion completes to a whole new line, without its slash. */
export async function suggestContinuations(place: CommandPlace, line: string): Promise<AppCommandSuggestion[]> {
  const parse = await parseCommand(place, line, {isTyping: true});
  const found = await suggest(place, parse);
  // When no required field is missing, the line can stand as it is, so an empty list is left
  // empty. Otherwise the user gets the no-match notice.
  const isComplete = parse.form && parse.state === 'StartParameter' && getMissingFields(parse).length === 0;
  const suggestions = found.length > 0 || isComplete ? found : [notice(place.intl.formatMessage(messages.noMatch))];
  // For "/tasks create --ti", incompleteStart is 16 and the head is "tasks create --", so the row
  // for title completes to "tasks create --title".
  const head = line.slice(1, parse.incompleteStart);
  return suggestions.map((suggestion) => ({
    ...suggestion,
    // A notice has nothing to complete, so the line stays.
    Complete: suggestion.Complete ? head + suggestion.Complete : line.slice(1).trimEnd(),
  }));
}

async function suggest(place: CommandPlace, parse: ParsedCommand): Promise<AppCommandSuggestion[]> {
  const {binding, field, incomplete, intl} = parse;
  switch (parse.state) {
    case 'Error':
      return [notice(intl.formatMessage(messages.parserError), parse.error)];
    case 'Command':
      return (binding?.bindings ?? [])
        .filter(({label}) => startsWith(label, incomplete))
        .map((choice) => suggestBinding(choice, choice.label));
    case 'EndCommand':
      return [];
    case 'StartParameter': {
      // The next value without a flag belongs to the field one position further on. At position 0
      // of create that is place, which has position 1; when no field has the next position, flags
      // are offered instead.
      const next = parse.fields.find(({position}) => position === parse.position + 1);
      return next ? suggestValues(place, parse, next) : suggestFlags(parse);
    }
    case 'Flag':
      return suggestFlags(parse);
    case 'MultiselectValueSeparator':
      return [
        listMark(',', intl.formatMessage(messages.listNext)),
        listMark(']', intl.formatMessage(messages.listEnd)),
      ];
    // A field for several values also takes a single one without brackets, so values are offered
    // beside the list opening.
    case 'FlagValueSeparator':
      return [
        ...(field?.multiselect ? [listMark('[', intl.formatMessage(messages.listStart))] : []),
        ...(await suggestValues(place, parse, field)),
      ];
    default:
      return suggestValues(place, parse, field);
  }
}

function suggestFlags({
  fields,
  values,
  binding,
  line,
  incomplete,
  incompleteStart,
}: ParsedCommand): CommandSuggestion[] {
  // The two characters before the unfinished text show how much of the hyphens is typed. With
  // none, two are added; with one, one more; after two hyphens or an em dash, nothing.
  const typed = /-*\u2014?$/.exec(line.slice(incompleteStart - 2, incompleteStart))?.[0] ?? '';
  const hyphens = typed.endsWith('\u2014') ? '' : '--'.slice(typed.length);
  // Flags that already have a value are left out, but one that holds an empty text or list is
  // still offered.
  return fields
    .filter(({name, label}) => startsWith(label, incomplete) && !values.get(name ?? '')?.length)
    .map((field) => ({
      ...suggestForField(binding, field),
      Complete: hyphens + field.label,
      Suggestion: `--${field.label}`,
    }));
}

async function suggestValues(
  place: CommandPlace,
  parse: ParsedCommand,
  field: AppField | undefined,
): Promise<AppCommandSuggestion[]> {
  const {binding, incomplete} = parse;
  const quote = quoteOf(parse);
  const row = suggestForField(binding, field);
  switch (field?.type) {
    case AppFieldTypes.USER:
      return suggestUsers(place, incomplete.trim().replace(/^@/, ''));
    case AppFieldTypes.CHANNEL:
      return suggestChannels(place, incomplete.trim().replace(/^~/, ''));
    case AppFieldTypes.BOOL:
      return ['true', 'false']
        .filter((word) => word.startsWith(incomplete))
        .map((word) => ({...row, Complete: word, Suggestion: word}));
    // The typed text may match the label or the value, but the value is what completes, since
    // expand in values.ts finds the option by it.
    case AppFieldTypes.STATIC_SELECT: {
      const options = field.options?.filter(({label, value}) =>
        [label, value].some((text) => startsWith(text, incomplete)),
      );
      return options?.length
        ? options.map(({label = '', value, icon_data}) => ({
            ...row,
            Complete: enclose(value, quote),
            Suggestion: label,
            IconData: icon_data || row.IconData,
          }))
        : [notice(parse.intl.formatMessage(messages.noOption))];
    }
    case AppFieldTypes.DYNAMIC_SELECT:
      return lookUp(place, parse, field);
    default: {
      // Mentions are undefined unless the last word begins with @ or ~. The typed text itself is
      // then offered with its quote closed: "a b completes to "a b". With nothing typed, the row
      // completes nothing.
      const mentions = await suggestMentions(place, incomplete, quote);
      const mark = quote || '"';
      const name = field?.modal_label || field?.label || field?.name;
      return (
        mentions ?? [
          {
            ...row,
            Complete: incomplete && quote + incomplete + quote,
            Suggestion: `${name}: ${mark}${incomplete}${mark}`,
            Hint: '',
          },
        ]
      );
    }
  }
}

/** The options that the app has for what has been typed so far. */
async function lookUp(place: CommandPlace, parse: ParsedCommand, field: AppField): Promise<CommandSuggestion[]> {
  const {intl} = place;
  const failed = (error: string) => [
    notice(
      intl.formatMessage(messages.lookupError),
      intl.formatMessage({id: 'apps.error', defaultMessage: 'Error: {error}'}, {error}),
    ),
  ];
  // The values typed so far go to the app as well, so a wrong name in another field makes the
  // lookup fail with the error for that field.
  const composed = await composeCallRequest(place, parse, field.lookup ?? {});
  if ('error' in composed) {
    return failed(
      intl.formatMessage(
        {
          id: 'apps.error.lookup.error_preparing_request',
          defaultMessage: 'Error preparing lookup request: {errorMessage}',
        },
        {errorMessage: composed.error},
      ),
    );
  }
  const request = {...composed.request, query: parse.incomplete, selected_field: field.name};
  const result = await doAppLookup(place.serverUrl, request, intl);
  if ('error' in result) {
    return failed(errorTextOf(result.error, intl));
  }
  const options = result.data.data?.items?.filter(filterEmptyOptions) ?? [];
  return options.length > 0
    ? options.map(({label, value = '', icon_data}) => ({
        Complete: enclose(value, quoteOf(parse)),
        Suggestion: value,
        Description: label || value,
        Hint: '',
        IconData: icon_data || parse.binding?.icon || '',
      }))
    : [{...notice(intl.formatMessage(messages.noOption), intl.formatMessage(messages.noData)), IconData: ''}];
}

/** Quotes a value that would otherwise end too early, or be taken for a flag or a list. */
function enclose(value = '', quote = ''): string {
  // A value stays bare when no quote is open and the parser would read it whole: x and x\y do, but
  // sky blue, =x and -x need quotes.
  if (!quote && !/^["`[=\u2014-]|[\s,\]]/.test(value)) {
    return value;
  }
  // A double quote that is already open is kept unless the value holds a double quote or a
  // backslash, which the parser drops inside double quotes; ticks keep both. So after an opening
  // double quote, [x] stays in double quotes and x\y moves into ticks. With no quote open, sky
  // blue gets ticks.
  const takesDouble = quote === '"' && !/["\\]/.test(value);
  const mark = takesDouble || value.includes('`') ? '"' : '`';
  return mark + value + mark;
}

function suggestBinding({label = '', description, hint, icon}: AppBinding, shown = label): CommandSuggestion {
  return {
    Complete: label,
    Suggestion: shown,
    Description: description ?? '',
    Hint: hint ?? '',
    IconData: icon ?? '',
  };
}

function suggestForField(binding: AppBinding | undefined, field: AppField | undefined): CommandSuggestion {
  // No label is passed, so Complete and Suggestion start out empty, and the callers fill them in.
  return suggestBinding({description: field?.description, hint: field?.hint, icon: binding?.icon});
}

/** A row that only informs, and completes nothing. */
function notice(hint: string, description = ''): CommandSuggestion {
  return {
    Complete: '',
    Suggestion: '',
    Hint: hint,
    Description: description,
    IconData: COMMAND_SUGGESTION_ERROR,
  };
}

function listMark(character: string, description: string): CommandSuggestion {
  return {Complete: character, Suggestion: character, Description: description, Hint: '', IconData: ''};
}

/** The quote character that opened the value which is being typed. */
function quoteOf({state}: ParsedCommand): string {
  // Goes by the names of the states, so a new state for text inside quotes needs Quoted or Tick in
  // its name.
  return state.includes('Quoted') ? '"' : state.includes('Tick') ? '`' : '';
}

function withSlash(label = ''): string {
  return label.startsWith('/') ? label : `/${label}`;
}

function startsWith(text: string | undefined, typed: string): boolean {
  // A missing label matches nothing, not even an empty typed text, which matches every label that
  // exists.
  return Boolean(text?.toLowerCase().startsWith(typed.toLowerCase()));
}
