// Turns the texts of a command line into the values that its app expects.
import {defineMessages, type MessageDescriptor} from 'react-intl';

import type {ActionResult} from '@/actions/frame';
import {fetchChannelById, fetchChannelByName} from '@/actions/remote/channel';
import {fetchUsersByIds, fetchUsersByUsernames} from '@/actions/remote/user';
import {AppFieldTypes} from '@/constants/app';
import {getChannelById, getChannelByName} from '@/database/queries/channel';
import {getUserById, queryUsersByUsername} from '@/database/queries/user';
import type {AppCall, AppCallRequest, AppField, AppSelectOption} from '@/types/app';
import type {RawChannel} from '@/types/channel';
import type {RawUser} from '@/types/user';
import {channelFields} from '@/utils/fields';
import {isPresent, secureGetFromRecord} from '@/utils/type_tests';

import {chosenValues, isSwitchedOn} from '../forms/values';
import type {ParsedCommand} from './grammar';
import {type CommandPlace, contextOf} from './parse';

const {BOOL, CHANNEL, DYNAMIC_SELECT, STATIC_SELECT, TEXT, USER} = AppFieldTypes;

const optionMessages = defineMessages({
  unknown: {
    id: 'apps.error.command.unknown_option',
    defaultMessage: 'Unknown option for field `{fieldName}`: `{option}`.',
  },
  repeated: {
    id: 'apps.error.command.same_option',
    defaultMessage: 'Option repeated for field `{fieldName}`: `{option}`.',
  },
});

const userMessages = defineMessages({
  unknown: {
    id: 'apps.error.command.unknown_user',
    defaultMessage: 'Unknown user for field `{fieldName}`: `{option}`.',
  },
  repeated: {id: 'apps.error.command.same_user', defaultMessage: 'User repeated for field `{fieldName}`: `{option}`.'},
});

const channelMessages = defineMessages({
  unknown: {
    id: 'apps.error.command.unknown_channel',
    defaultMessage: 'Unknown channel for field `{fieldName}`: `{option}`.',
  },
  repeated: {
    id: 'apps.error.command.same_channel',
    defaultMessage: 'Channel repeated for field `{fieldName}`: `{option}`.',
  },
});

type Choice = {
  /** A character that may stand before the name, such as @. */
  mark?: RegExp;
  /**
   * Undefined means that the name stands for nothing, which expand reports as unknown.
   */
  find: (name: string, place: CommandPlace, field: AppField) => Promise<AppSelectOption | undefined>;
  messages: Record<'unknown' | 'repeated', MessageDescriptor>;
};

/** How to find what a typed name stands for, and the errors for a wrong one. The keys are types of fields. */
const CHOICES: Record<string, Choice> = {
  [CHANNEL]: {mark: /^~/, find: (name, place) => findChannel(name.toLowerCase(), place), messages: channelMessages},
  [DYNAMIC_SELECT]: {find: async (text) => ({label: text, value: text}), messages: optionMessages},
  [STATIC_SELECT]: {
    // The value must match exactly, capitals included; the label does not count.
    find: async (text, _, {options}) => options?.find(({value}) => value === text),
    messages: optionMessages,
  },
  [USER]: {mark: /^@/, find: (name, place) => findUser(name.toLowerCase(), place), messages: userMessages},
};

/** The request that runs the call with the typed values, or an error text with a line for each wrong value. */
export async function composeCallRequest(
  place: CommandPlace,
  {binding, form, values, line}: ParsedCommand,
  call: AppCall,
): Promise<{request: AppCallRequest} | {error: string}> {
  // The values are copied out of the map, so putting options in place of texts in the request
  // leaves the parse as it was typed.
  const request = {
    ...call,
    context: contextOf(place, binding ?? {}),
    values: Object.fromEntries<unknown>(values),
    raw_command: line,
  };
  // Fields are looked up side by side, yet the results keep the order of the form, and so do the
  // error lines.
  const errors = await Promise.all(
    (form?.fields ?? []).map(async (field) => {
      const typed = values.get(field.name ?? '');
      // An empty text or list is not looked up, and goes into the request as it is.
      const result = typed?.length ? await expand(place, field, typed) : undefined;
      if (result && 'value' in result) {
        request.values[field.name ?? ''] = result.value;
      }
      return result && 'error' in result ? `${result.error}\n` : '';
    }),
  );
  const error = errors.join('');
  return error ? {error} : {request};
}

/** Adds the preset values of the form, as if they had been typed. */
export async function addDefaults(place: CommandPlace, {form, values}: ParsedCommand): Promise<void> {
  // The map is changed in place. This has to run before composeCallRequest for the presets to be
  // looked up, and before getMissingFields for them to count.
  await Promise.all(
    (form?.fields ?? []).map(async (field) => {
      const {name, readonly, multiselect} = field;
      // A read-only field takes its preset whatever the map holds. For other fields, a flag typed
      // without a value has stored an empty text, so its name is in the map and the preset is not
      // used.
      if (name && field.value && (readonly || !values.has(name))) {
        const texts = (await textsOf(place, field)).filter(isPresent);
        // Users and channels that were not found have dropped out by now. When no text is left,
        // the field stays unset.
        if (texts.length > 0) {
          values.set(name, multiselect ? texts : texts[0]);
        }
      }
    }),
  );
}

export function getMissingFields({form, values}: ParsedCommand): AppField[] {
  // Goes by the whole form, read-only fields included. An empty text or list counts as missing.
  return (form?.fields ?? []).filter(({name, is_required}) => name && is_required && !values.get(name)?.length);
}

async function expand(
  place: CommandPlace,
  field: AppField,
  typed: string | string[],
): Promise<{value: unknown} | {error: string}> {
  const {name: fieldName, type, multiselect} = field;
  const choice = secureGetFromRecord(CHOICES, type ?? '');
  if (!choice) {
    // Types without a choice pass their text on unchanged, except for a switch: TRUE gives true,
    // and anything but that word, such as yes, gives false.
    return {value: type === BOOL ? String(typed).toLowerCase() === 'true' : typed};
  }
  const options: AppSelectOption[] = [];
  // A single text is treated as a list of one. Names are looked up one after another, because each
  // is compared with the options found before it, and the first wrong one ends the loop, so a
  // field gives at most one error line.
  for (const text of [typed].flat()) {
    const name = choice.mark ? text.replace(choice.mark, '') : text;
    const option = await choice.find(name, place, field);
    const isRepeated = options.some(({value}) => value === option?.value);
    if (!option || isRepeated) {
      const message = option ? choice.messages.repeated : choice.messages.unknown;
      return {error: place.intl.formatMessage(message, {fieldName, option: name})};
    }
    options.push(option);
  }
  // A field for several values gets a list even for one text: --tags a becomes a list with one
  // option, whose label and value are both a.
  return {value: multiselect ? options : options[0]};
}

/** The texts that one would type to give the field its preset value. */
async function textsOf(place: CommandPlace, {type, value}: AppField): Promise<(string | undefined)[]> {
  const chosen = chosenValues(value);
  switch (type) {
    case TEXT:
    case STATIC_SELECT:
    case DYNAMIC_SELECT:
      return chosen;
    case BOOL:
      // A preset that is off gives no text, so addDefaults leaves the field unset and stores no
      // false.
      return isSwitchedOn(value) ? ['true'] : [];
    case USER:
      // The preset holds ids, but expand looks up names. The id becomes a username here and turns
      // back into an id when the request is composed.
      return Promise.all(chosen.map((id) => usernameOf(place, id)));
    case CHANNEL:
      return Promise.all(chosen.map((id) => channelNameOf(place, id)));
    default:
      return [];
  }
}

async function findUser(username: string, {serverUrl, database}: CommandPlace): Promise<AppSelectOption | undefined> {
  const stored = await queryUsersByUsername(database, [username]).fetchFirst();
  // The server is asked only when the database has no such user. An empty answer gives undefined,
  // and so no option.
  const user = stored ?? usersOf(await fetchUsersByUsernames(serverUrl, [username])).at(0);
  return user && {label: user.username, value: user.id};
}

async function usernameOf({serverUrl, database}: CommandPlace, userId: string): Promise<string | undefined> {
  const stored = await getUserById(database, userId);
  return (stored ?? usersOf(await fetchUsersByIds(serverUrl, [userId])).at(0))?.username;
}

async function findChannel(name: string, place: CommandPlace): Promise<AppSelectOption | undefined> {
  const {serverUrl, database, teamId} = place;
  const stored = await getChannelByName(database, teamId, name);
  const channel = stored ?? channelOf(await fetchChannelByName(serverUrl, teamId, name));
  // The label is the display name, which can differ from the name that was typed.
  return channel && {label: channelFields(channel).displayName, value: channel.id};
}

async function channelNameOf({serverUrl, database}: CommandPlace, channelId: string): Promise<string | undefined> {
  const stored = await getChannelById(database, channelId);
  return (stored ?? channelOf(await fetchChannelById(serverUrl, channelId)))?.name;
}

function usersOf(answer: ActionResult<{users: RawUser[]}>): RawUser[] {
  // A failed request looks like an empty answer, so findUser gives undefined and the name is
  // reported as unknown.
  return 'error' in answer ? [] : answer.users;
}

function channelOf(answer: ActionResult<{channel: RawChannel}>): RawChannel | undefined {
  return 'error' in answer ? undefined : answer.channel;
}
