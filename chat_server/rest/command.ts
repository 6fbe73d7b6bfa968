/*
 * Runs the built-in slash commands and lists them for autocompletion. The execute route checks the
 * channel, then runCommand splits the typed line, finds the entry in the table and runs it with a
 * Call that joins the request to the place where it was typed. Commands act through the same
 * access and membership helpers as the ordinary routes, so using a command does not replace the
 * permission for what it does. What a command returns becomes a private message, a place to go, or
 * nothing.
 */
import type {RawChannel} from '@/types/channel';
import type {SlashCommand} from '@/types/integration';
import type {RawUser} from '@/types/user';

import {ApiError, forbidden, found} from '../http/errors';
import {type Context, route} from '../http/router';
import {editableChannel, permittedTeam, writableChannel} from '../state/access';
import {openDirectChannel, updateChannel} from '../state/channel';
import {newId} from '../state/ids';
import {updateChannelMember} from '../state/member';
import {createPost, sendEphemeralPost} from '../state/post';
import {chooseStatus, STATUSES} from '../state/status';
import {findChannelByName} from '../state/team';
import {requireMember} from '../state/unread';
import {findUserByName} from '../state/user';
import {admit, dismiss} from './channel_member';
import {openDialog} from './dialog';

/** One use of a command: where it was typed, and the text after its name. */
type Call = Context & {channel: RawChannel; teamId: string; rootId: string; triggerId: string; text: string};

/** `text` is shown to the caller alone; `goto_location` is where their app goes. */
type Outcome = {text?: string; goto_location?: string};

/**
 * The trigger must be in lower case, because runCommand lowers what was typed before comparing. A
 * command that returns nothing is treated as an empty outcome.
 */
type Command = {
  trigger: string;
  hint?: string;
  description: string;
  run: (call: Call) => Outcome | void;
};

const COMMANDS: Command[] = [
  ...STATUSES.map((status) => ({
    trigger: status,
    description: `Set your status to ${status}`,
    run: (call: Call) => setStatus(call, status),
  })),
  {trigger: 'echo', hint: '[message]', description: 'Write a message', run: (call) => say(call, call.text)},
  {
    trigger: 'feedback',
    description: 'Tell us what you think',
    // The dialog is opened under the same trigger id that runCommand returns to the client.
    run: (call) => openDialog(call, call.triggerId, 'feedback'),
  },
  {
    trigger: 'header',
    hint: '[text]',
    description: 'Edit the channel header',
    // With no text after the command, an empty header is passed on; purpose works the same way.
    run: (call) => describe(call, {header: call.text}),
  },
  {trigger: 'invite', hint: '@[username]', description: 'Add somebody to this channel', run: invite},
  {trigger: 'join', hint: '~[channel]', description: 'Join an open channel', run: join},
  {trigger: 'leave', description: 'Leave this channel', run: (call) => dismiss(call, call.channel, call.me)},
  {trigger: 'me', hint: '[message]', description: 'Do an action', run: (call) => say(call, `*${call.text}*`, 'me')},
  {trigger: 'msg', hint: '@[username] [message]', description: 'Send a direct message', run: sendDirectly},
  {trigger: 'mute', description: 'Mute or unmute this channel', run: toggleMute},
  {
    trigger: 'purpose',
    hint: '[text]',
    description: 'Edit the channel purpose',
    run: (call) => describe(call, {purpose: call.text}),
  },
  {
    trigger: 'shrug',
    hint: '[message]',
    description: 'Add a shrug to your message',
    // The doubled backslashes leave Markdown escapes in the message, so that it displays one
    // backslash and plain underscores. Trimming removes the leading space when no message was
    // typed.
    run: (call) => say(call, `${call.text} ¯\\\\\\_(ツ)\\_/¯`.trim()),
  },
];

export const commandRoutes = [
  // The commands are built in: nobody may add one.
  route('POST /commands', () => {
    throw forbidden();
  }),
  route('GET /commands', (context) => listCommands(context, context.query.text('team_id'))),
  route('GET /teams/:teamId/commands/autocomplete', (context) =>
    context.query.page(listCommands(context, context.params.teamId)),
  ),
  route('GET /teams/:teamId/commands/autocomplete_suggestions', (context) => {
    // The slash is optional and case is ignored: /Jo becomes jo and finds join. Empty input
    // matches the full list.
    const typed = context.query.text('user_input').replace(/^\//, '').toLowerCase();
    return listCommands(context, context.params.teamId)
      .filter(({trigger}) => trigger.startsWith(typed))
      .map(({trigger, auto_complete_hint: Hint, auto_complete_desc: Description}) => ({
        Complete: trigger,
        Suggestion: trigger,
        Hint,
        Description,
        IconData: '',
      }));
  }),

  route('POST /commands/execute', (context) => {
    const {body} = context;
    // A channel without a team, such as a conversation, takes the team from the request. Commands
    // that answer with a location need it to build the address.
    const channel = writableChannel(context, body.field('channel_id').text(), 'use_slash_commands');
    return runCommand(context, body.field('command').text(), {
      channel,
      teamId: channel.team_id || body.field('team_id').text(''),
      rootId: body.field('root_id').text(''),
    });
  }),
];

/**
 * Exported with the place as a separate argument, so a caller supplies a channel it has already
 * checked; no permission is tested here before the command runs.
 */
export function runCommand(context: Context, line: string, place: Pick<Call, 'channel' | 'teamId' | 'rootId'>) {
  const {state, me} = context;
  const [, trigger = '', text = ''] = /^\/(\S+)\s*(.*)$/s.exec(line) ?? [];
  const command = COMMANDS.find((entry) => entry.trigger === trigger.toLowerCase());
  if (!command) {
    throw new ApiError(
      404,
      'api.command.execute_command.not_found.app_error',
      `Command with a trigger of '/${trigger}' not found.`,
    );
  }
  // Made before the command runs, since the command may need it and the answer must carry the same
  // one.
  const triggerId = newId();
  const outcome = command.run({...context, ...place, triggerId, text: text.trim()}) ?? {};
  // The reply is sent only after the command has succeeded; if it throws, the caller gets the
  // error and no message.
  if (outcome.text) {
    const {channel, rootId} = place;
    sendEphemeralPost(state, {channel_id: channel.id, root_id: rootId, user_id: me.id, message: outcome.text});
  }
  return {...outcome, trigger_id: triggerId};
}

function listCommands(context: Context, teamId: string): SlashCommand[] {
  // Only the check matters here, as the list of commands is the same for each team.
  permittedTeam(context, teamId);
  // Mapping makes a new array, so the sort does not disturb the order of the table itself.
  return COMMANDS.map(({trigger, hint = '', description}) => ({
    id: trigger,
    trigger,
    display_name: trigger,
    auto_complete: true,
    auto_complete_hint: hint,
    auto_complete_desc: description,
  })).sort((a, b) => a.trigger.localeCompare(b.trigger));
}

function say({state, me, channel, rootId}: Call, message: string, type = ''): void {
  createPost(state, {channel_id: channel.id, root_id: rootId, user_id: me.id, message, type});
}

function setStatus({state, me}: Call, status: string): Outcome {
  chooseStatus(state, me.id, status);
  return {text: `Your status is now ${status}.`};
}

function describe(call: Call, changes: Partial<RawChannel>): void {
  // Asks for the right to edit the channel, which goes beyond the right to use commands in it.
  updateChannel(call.state, editableChannel(call, call.channel.id), changes, call.me);
}

function invite(call: Call): void {
  // The whole text is taken as one name, so anything typed after the username becomes part of the
  // lookup.
  admit(call, call.channel, userNamed(call, call.text));
}

function join(call: Call): Outcome {
  // The ~ is optional. The channel is looked up by its name in the address, not its display name,
  // and admit then decides whether the caller may join.
  const channel = found(findChannelByName(call.state, call.teamId, call.text.replace(/^~/, '')), 'channel');
  admit(call, channel, call.me);
  return goTo(call, `channels/${channel.name}`);
}

function sendDirectly(call: Call): Outcome {
  const [username] = call.text.split(/\s/);
  const teammate = userNamed(call, username);
  const channel = openDirectChannel(call.state, call.me, teammate);
  const message = call.text.slice(username.length).trim();
  if (message) {
    // The thread is cleared because rootId belongs to the channel where the command was typed, not
    // to the direct channel.
    say({...call, channel, rootId: ''}, message);
  }
  return goTo(call, `messages/@${teammate.username}`);
}

function toggleMute({state, me, channel}: Call): Outcome {
  const member = requireMember(state, channel.id, me.id);
  // Muting is stored as mark_unread set to mention; any other value counts as not muted. Unmuting
  // writes all, and the other notification settings are kept.
  const wasMuted = member.notify_props.mark_unread === 'mention';
  updateChannelMember(state, member, {
    notify_props: {...member.notify_props, mark_unread: wasMuted ? 'all' : 'mention'},
  });
  return {text: wasMuted ? 'This channel is no longer muted.' : 'This channel is muted.'};
}

function userNamed({state}: Call, username: string): RawUser {
  return found(findUserByName(state, username), 'user');
}

function goTo({state, teamId}: Call, path: string): Outcome {
  // Addresses use the team's name, so the team must exist: an empty or unknown teamId fails here.
  return {goto_location: `${state.config.SiteURL}/${state.teams.require(teamId).name}/${path}`};
}
