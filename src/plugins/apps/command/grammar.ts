// How a command line is read, character by character. In each state the first fitting row of the table holds.
import {defineMessages, type IntlShape, type MessageDescriptor} from 'react-intl';

import {AppFieldTypes} from '@/constants/app';
import type {AppBinding, AppField, AppForm} from '@/types/app';

type ParseState =
  | 'Start'
  | 'Command'
  | 'EndCommand'
  | 'CommandSeparator'
  | 'StartParameter'
  | 'ParameterSeparator'
  | 'Flag1'
  | 'Flag'
  | 'FlagValueSeparator'
  | 'StartValue'
  | 'NonspaceValue'
  | 'QuotedValue'
  | 'TickValue'
  | 'EndValue'
  | 'EndQuotedValue'
  | 'EndTickedValue'
  | 'MultiselectStart'
  | 'MultiselectStartValue'
  | 'MultiselectNonspaceValue'
  | 'MultiselectQuotedValue'
  | 'MultiselectTickValue'
  | 'MultiselectEndValue'
  | 'MultiselectEndQuotedValue'
  | 'MultiselectEndTickedValue'
  | 'MultiselectValueSeparator'
  | 'MultiselectNextValue'
  | 'Rest'
  | 'Error';

export type ParsedCommand = {
  line: string;
  /** Whether the user is still typing. Then the last word may be incomplete, so it is not stored as a value. */
  isTyping: boolean;
  intl: IntlShape;

  state: ParseState;
  /** The next character to read. */
  i: number;
  /** The word, flag or value that is being read, and where it begins. */
  incomplete: string;
  incompleteStart: number;

  /** The commands that the next word can name. */
  choices: AppBinding[];
  binding?: AppBinding;
  /** The words of the command that led to the binding. */
  location: string;

  form?: AppForm;
  /** The fields of the form that a command can fill. */
  fields: AppField[];
  field?: AppField;
  /** How many values have come without a flag. */
  position: number;
  hasEquals: boolean;
  /** By the name of the field, the texts as they were typed. */
  values: Map<string, string | string[]>;

  error: string;
};

type Test = (parse: ParsedCommand, character: string) => unknown;
type Step = ParseState | 'stop' | ((parse: ParsedCommand) => void);

/** When `when` is a text, the row fits each of its characters. */
type Row = [when: string | Test, ...steps: Step[]];

const BLANK = ' \t\r\n';
const EM_DASH = '\u2014';

const messages = defineMessages({
  emptyValue: {id: 'apps.error.parser.empty_value', defaultMessage: 'Empty values are not allowed.'},
  missingListEnd: {id: 'apps.error.parser.missing_list_end', defaultMessage: 'Expected list closing token.'},
  missingQuote: {
    id: 'apps.error.parser.missing_quote',
    defaultMessage: 'Matching double quote expected before end of input.',
  },
  missingTick: {
    id: 'apps.error.parser.missing_tick',
    defaultMessage: 'Matching tick quote expected before end of input.',
  },
  multipleEqual: {id: 'apps.error.parser.multiple_equal', defaultMessage: 'Multiple `=` signs are not allowed.'},
  noArgument: {id: 'apps.error.parser.no_argument_pos_x', defaultMessage: 'Unable to identify argument.'},
  noSlash: {id: 'apps.error.parser.no_slash_start', defaultMessage: 'Command must start with a `/`.'},
  unexpectedCharacter: {id: 'apps.error.parser.unexpected_character', defaultMessage: 'Unexpected character.'},
  unexpectedComma: {id: 'apps.error.parser.unexpected_comma', defaultMessage: 'Unexpected comma.'},
  unexpectedFlag: {
    id: 'apps.error.parser.unexpected_flag',
    defaultMessage: 'Command does not accept flag `{flagName}`.',
  },
  unexpectedList: {id: 'apps.error.parser.unexpected_squared_bracket', defaultMessage: 'Unexpected list opening.'},
});

const VALUE_ENDS: Row[] = [
  [isFlagAlone, switchOn, 'StartParameter'],
  [endWhileTyping, 'stop'],
  [end, store, 'stop'],
  [any, store, 'ParameterSeparator'],
];

const LIST_VALUE_ENDS: Row[] = [
  [endWhileTyping, 'stop'],
  [end, addToList, 'stop'],
  [any, addToList, 'MultiselectValueSeparator'],
];

const TABLE: Record<ParseState, Row[]> = {
  // The command's words
  Start: [
    ['/', advance, begin, 'Command'],
    [any, fail(messages.noSlash)],
  ],
  Command: [
    [endWhileTyping, 'stop'],
    [endOr(BLANK), 'EndCommand'],
    [any, collect],
  ],
  EndCommand: [
    [choice, choose, 'CommandSeparator'],
    [any, 'stop'],
  ],
  CommandSeparator: [
    [BLANK, advance],
    [end, begin, 'Command', 'stop'],
    [any, begin, 'Command'],
  ],

  // Its parameters: flags, and values without one
  StartParameter: [
    [end, 'stop'],
    ['-', advance, 'Flag1'],
    [EM_DASH, advance, begin, 'Flag'],
    [fieldAtPosition, fillPosition, 'StartValue'],
    [freeRest, fillRest, begin, 'Rest'],
    [any, fail(messages.noArgument)],
  ],
  ParameterSeparator: [
    [BLANK, advance],
    [any, begin, 'StartParameter'],
  ],
  Flag1: [
    ['-', advance, begin, 'Flag'],
    [any, begin, 'Flag'],
  ],
  Flag: [
    [endWhileTyping, 'stop'],
    [not(endOr(`${BLANK}=`)), collect],
    [fieldOfFlag, fillFlag, begin, 'FlagValueSeparator'],
    [any, fail(messages.unexpectedFlag)],
  ],
  FlagValueSeparator: [
    [endWhileTyping, 'stop'],
    [BLANK, advance, begin],
    [isSecondEquals, fail(messages.multipleEqual)],
    ['=', advance, begin, noteEquals],
    [any, 'StartValue'],
  ],

  // A value
  StartValue: [
    ['"', begin, advance, 'QuotedValue'],
    ['`', begin, advance, 'TickValue'],
    [isUnexpectedList, fail(messages.unexpectedList)],
    ['[', begin, advance, startList, 'MultiselectStart'],
    [any, begin, 'NonspaceValue'],
  ],
  NonspaceValue: [
    [endOr(BLANK), 'EndValue'],
    [any, collect],
  ],
  QuotedValue: quoted('EndQuotedValue'),
  TickValue: ticked('EndTickedValue'),
  EndValue: VALUE_ENDS,
  EndQuotedValue: VALUE_ENDS,
  EndTickedValue: VALUE_ENDS,
  Rest: [
    [endWhileTyping, 'stop'],
    [end, store, 'stop'],
    [any, collect],
  ],

  // A list of values
  MultiselectStart: [
    [BLANK, advance],
    [']', advance, 'ParameterSeparator'],
    [any, 'MultiselectStartValue'],
  ],
  MultiselectStartValue: [
    [endWhileTyping, begin, 'stop'],
    [end, fail(messages.missingListEnd)],
    ['"', begin, advance, 'MultiselectQuotedValue'],
    ['`', begin, advance, 'MultiselectTickValue'],
    [',', fail(messages.unexpectedComma)],
    [']', fail(messages.emptyValue)],
    [any, begin, 'MultiselectNonspaceValue'],
  ],
  MultiselectNonspaceValue: [
    [endOr(`${BLANK},]`), 'MultiselectEndValue'],
    [any, collect],
  ],
  MultiselectQuotedValue: quoted('MultiselectEndQuotedValue'),
  MultiselectTickValue: ticked('MultiselectEndTickedValue'),
  MultiselectEndValue: LIST_VALUE_ENDS,
  MultiselectEndQuotedValue: LIST_VALUE_ENDS,
  MultiselectEndTickedValue: LIST_VALUE_ENDS,
  MultiselectValueSeparator: [
    [endWhileTyping, 'stop'],
    [end, fail(messages.missingListEnd)],
    [BLANK, advance],
    [',', advance, 'MultiselectNextValue'],
    [']', advance, 'ParameterSeparator'],
    [any, fail(messages.unexpectedCharacter)],
  ],
  MultiselectNextValue: [
    [BLANK, advance],
    [any, 'MultiselectStartValue'],
  ],

  Error: [[any, 'stop']],
};

/** Reads the line on from the present state until a row says 'stop'. */
export function readLine(parse: ParsedCommand): void {
  for (;;) {
    const character = parse.line.charAt(parse.i);
    const fits = ([when]: Row) =>
      typeof when === 'string' ? character && when.includes(character) : when(parse, character);
    const [, ...steps] = TABLE[parse.state].find(fits) ?? [any, 'stop'];
    for (const step of steps) {
      if (step === 'stop') {
        return;
      }
      if (typeof step === 'string') {
        parse.state = step;
      } else {
        step(parse);
      }
    }
  }
}

export function setError(parse: ParsedCommand, error: string): void {
  parse.state = 'Error';
  parse.error = error;
}

// Tests

function any() {
  return true;
}

function end(_: ParsedCommand, character: string) {
  return !character;
}

function endWhileTyping({isTyping}: ParsedCommand, character: string) {
  return isTyping && !character;
}

function endOr(characters: string): Test {
  return (_, character) => characters.includes(character);
}

function not(test: Test): Test {
  return (parse, character) => !test(parse, character);
}

function choice({choices, incomplete}: ParsedCommand) {
  return choices.find(({label}) => isSameWord(label, incomplete));
}

function fieldAtPosition({fields, position}: ParsedCommand) {
  return fields.find((field) => field.position === position + 1);
}

/** The field that takes the whole rest of the line. */
function freeRest({fields, values}: ParsedCommand) {
  return fields.find(
    ({name, position, type}) => position === -1 && type === AppFieldTypes.TEXT && !values.get(name ?? '')?.length,
  );
}

function fieldOfFlag({fields, incomplete}: ParsedCommand) {
  return fields.find(({label}) => isSameWord(label, incomplete));
}

function isSecondEquals({hasEquals}: ParsedCommand, character: string) {
  return hasEquals && character === '=';
}

function isUnexpectedList({field}: ParsedCommand, character: string) {
  return character === '[' && !field?.multiselect;
}

/** A switch needs no value. What follows it may belong to the next parameter. */
function isFlagAlone({field, incomplete, isTyping}: ParsedCommand) {
  const isValue = (value: string) => (isTyping ? value.startsWith(incomplete) : value === incomplete);
  return field?.type === AppFieldTypes.BOOL && !['true', 'false'].some(isValue);
}

function isEmptyQuote({line, i, incompleteStart}: ParsedCommand, character: string) {
  return i === incompleteStart + 1 && character === line[incompleteStart];
}

// Steps

function fail(message: MessageDescriptor): Step {
  return (parse) => setError(parse, parse.intl.formatMessage(message, {flagName: parse.incomplete}));
}

function advance(parse: ParsedCommand) {
  parse.i++;
}

function begin(parse: ParsedCommand) {
  parse.incomplete = '';
  parse.incompleteStart = parse.i;
}

function collect(parse: ParsedCommand) {
  parse.incomplete += parse.line.charAt(parse.i++);
}

function choose(parse: ParsedCommand) {
  parse.binding = choice(parse);
  parse.location += `/${parse.binding?.label}`;
  parse.choices = parse.binding?.bindings ?? [];
}

function fillPosition(parse: ParsedCommand) {
  parse.field = fieldAtPosition(parse);
  parse.position++;
}

function fillRest(parse: ParsedCommand) {
  parse.field = freeRest(parse);
}

function fillFlag(parse: ParsedCommand) {
  parse.field = fieldOfFlag(parse);
  parse.hasEquals = false;
}

function noteEquals(parse: ParsedCommand) {
  parse.hasEquals = true;
}

function switchOn(parse: ParsedCommand) {
  setValue(parse, 'true');
  parse.i = parse.incompleteStart;
}

function store(parse: ParsedCommand) {
  setValue(parse, parse.incomplete);
  begin(parse);
}

function startList(parse: ParsedCommand) {
  setValue(parse, []);
}

function addToList(parse: ParsedCommand) {
  const list = parse.values.get(parse.field?.name ?? '');
  if (Array.isArray(list)) {
    list.push(parse.incomplete);
  }
  begin(parse);
}

// Parts of the table

function quoted(next: ParseState): Row[] {
  return [['\\', advance], ...enclosed('"', next, messages.missingQuote)];
}

function ticked(next: ParseState): Row[] {
  return enclosed('`', next, messages.missingTick);
}

function enclosed(mark: string, next: ParseState, missingMark: MessageDescriptor): Row[] {
  return [
    [endWhileTyping, 'stop'],
    [end, fail(missingMark)],
    [isEmptyQuote, fail(messages.emptyValue)],
    [mark, advance, next],
    [any, collect],
  ];
}

function setValue({values, field}: ParsedCommand, value: string | string[]) {
  values.set(field?.name ?? '', value);
}

function isSameWord(label: string | undefined, word: string): boolean {
  return label?.toLowerCase() === word.toLowerCase();
}
