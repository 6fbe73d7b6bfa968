/*
 * Plays an app that keeps tasks, and answers both what the client may offer and what happens when
 * it is used. The bindings place commands, icons and menu items, each with a form or the path of a
 * call; the call route looks that path up in a table and runs its handler with the channel and the
 * entered values. Tasks have no store of their own: a task is a post by the app's bot with the
 * title in its props, and the list is read back from those posts.
 */
import {AppBindingLocations, AppCallResponseTypes, AppFieldTypes} from '@/constants/app';
import type {AppBinding, AppCallResponse, AppField, AppForm} from '@/types/app';
import type {RawChannel} from '@/types/channel';
import type {RawPost} from '@/types/post';

import {ApiError} from '../http/errors';
import {Input} from '../http/input';
import {type Context, route} from '../http/router';
import {readableChannel, readablePost, writableChannel} from '../state/access';
import {createPost} from '../state/post';
import {createUser, findUserByName} from '../state/user';
import {matchesTerm} from '../state/words';

/** A call, with the channel that it was made in. */
type Call = Context & {channel: RawChannel; values: Input; postId: string};

const {OK, ERROR, FORM, NAVIGATE} = AppCallResponseTypes;
const {BOOL, CHANNEL, DATE, DATETIME, DYNAMIC_SELECT, MARKDOWN, RADIO, STATIC_SELECT, TEXT, USER} = AppFieldTypes;

const APP = {app_id: 'tasks'};
const BOT = {username: 'taskbot', first_name: 'Tasks', is_bot: true};
const TOPICS = ['Calls', 'Customer care', 'Files', 'Messages', 'Search'];
/**
 * Counted after trimming, so "  ab " has two characters and is refused.
 */
const SHORTEST_TITLE = 3;

const PRIORITIES = [
  {label: 'Low', value: 'low'},
  {label: 'Normal', value: 'normal'},
  {label: 'High', value: 'high'},
];

/**
 * Shared by the forms for tasks and meetings. Their handlers read the value by this name, so
 * renaming the field means changing both of them.
 */
const TITLE: AppField = {
  name: 'title',
  type: TEXT,
  label: 'title',
  modal_label: 'Title',
  description: 'What there is to do',
  is_required: true,
  position: -1,
  max_length: 80,
};

/**
 * The names of the fields are the keys under which createTask finds the values. The default
 * priority is a whole option, not its bare value, which is why createTask looks for "value" inside
 * it.
 */
const NEW_TASK: AppForm = {
  title: 'New task',
  fields: [
    TITLE,
    {name: 'assignee', type: USER, label: 'assignee', modal_label: 'Assignee', description: 'Who does it'},
    {
      name: 'priority',
      type: STATIC_SELECT,
      label: 'priority',
      modal_label: 'Priority',
      description: 'How much it matters',
      options: PRIORITIES,
      value: PRIORITIES[1],
    },
    {
      name: 'topics',
      type: DYNAMIC_SELECT,
      label: 'topics',
      modal_label: 'Topics',
      description: 'What it is about',
      multiselect: true,
      lookup: {path: '/topics'},
    },
    {name: 'urgent', type: BOOL, label: 'urgent', modal_label: 'Urgent', description: 'It cannot wait'},
  ],
  submit: {path: '/create'},
};

/**
 * The form for a task is the same each time and is sent along, while the one for a meeting depends
 * on what has been entered and is fetched from its path. The other commands have no form and
 * submit straight away.
 */
const COMMANDS: AppBinding[] = [
  {...APP, location: 'create', label: 'create', hint: '[title]', description: 'Add a task', form: NEW_TASK},
  {...APP, location: 'list', label: 'list', description: 'Show the tasks of this channel', submit: {path: '/list'}},
  {
    ...APP,
    location: 'meet',
    label: 'meet',
    hint: '--title [title]',
    description: 'Plan a meeting about the tasks',
    form: {source: {path: '/meeting'}},
  },
  {...APP, location: 'open', label: 'open', description: "Go to the team's first channel", submit: {path: '/open'}},
  {...APP, location: 'clear', label: 'clear', description: 'Remove all tasks', submit: {path: '/clear'}},
];

/**
 * The same forms and paths appear in several places, so a change to a handler affects the command
 * as well as the icon.
 */
const BINDINGS: AppBinding[] = [
  {
    location: AppBindingLocations.COMMAND,
    bindings: [
      {...APP, location: 'task', label: 'task', hint: '[command]', description: 'Keep tasks', bindings: COMMANDS},
    ],
  },
  {
    location: AppBindingLocations.CHANNEL_HEADER_ICON,
    bindings: [
      {...APP, location: 'new', label: 'Add a task', form: NEW_TASK},
      {...APP, location: 'meet', label: 'Plan a meeting', form: {source: {path: '/meeting'}}},
      {...APP, location: 'list', label: 'Show tasks', submit: {path: '/list'}},
    ],
  },
  {
    location: AppBindingLocations.POST_MENU_ITEM,
    bindings: [{...APP, location: 'keep', label: 'Make it a task', submit: {path: '/keep'}}],
  },
];

/**
 * A handler gives a type just when its reply is something other than a plain success, because the
 * route below fills in OK.
 */
const CALLS: Record<string, (call: Call) => AppCallResponse> = {
  '/clear': () => ({type: ERROR, text: 'Only an administrator may remove all tasks.'}),
  '/create': createTask,
  '/done': () => ({text: 'Well done!'}),
  '/keep': (call) => ({type: FORM, form: prefilled(NEW_TASK, {title: firstLineOf(readablePost(call, call.postId))})}),
  '/list': listTasks,
  '/meeting': ({values}) => ({type: FORM, form: meeting(values)}),
  '/meeting/plan': ({values}) => ({text: `The meeting about **${values.field('title').text()}** is planned.`}),
  '/open': ({state}) => {
    const [team] = state.teams.all();
    return {type: NAVIGATE, navigate_to_url: `${state.config.SiteURL}/${team.name}/channels/town-square`};
  },
  '/priority': ({body}) => {
    // Each priority in the task's menu has its value as the last part of its location, so one
    // ending in "/high" chooses High. The slash makes sure that a whole part is compared.
    const location = body.field('context').field('location').text();
    const choice = PRIORITIES.find(({value}) => location.endsWith(`/${value}`));
    return {text: `The priority is now ${choice?.label}.`};
  },
  '/topics': ({body}) => ({
    data: {
      items: TOPICS.filter((topic) => matchesTerm(body.field('query').text(''), topic)).map((label) => ({
        label,
        value: label.toLowerCase(),
      })),
    },
  }),
};

/** Plays the only installed app, which is for tasks. A real server passes the calls on to its apps. */
export const appRoutes = [
  route('GET /api/v1/bindings', () => BINDINGS),

  route('POST /api/v1/call', (context) => {
    const {body} = context;
    const place = body.field('context');
    const run = CALLS[body.field('path').text()];
    if (!run) {
      throw new ApiError(404, 'apps.call.not_found', 'The app does not know this call.');
    }
    // The channel is checked for each call, even if its handler does not use it, so that no
    // handler has to do so itself.
    const channel = readableChannel(context, place.field('channel_id').text());
    const reply = run({...context, channel, values: body.field('values'), postId: place.field('post_id').text('')});
    // The order matters: OK comes first so that the type of a handler's reply can replace it.
    return {type: OK, ...reply, app_metadata: {bot_user_id: botOf(context).id}};
  }),
];

function createTask(call: Call): AppCallResponse {
  const {state, channel, values} = call;
  const title = values.field('title').text('').trim();
  // The error is filed under the field's name, so that the form can show it beside the title and
  // stay open.
  if (title.length < SHORTEST_TITLE) {
    return {type: ERROR, text: 'The task was not added.', data: {errors: {title: 'Please say a little more.'}}};
  }
  // A field in which nothing is chosen holds an empty string.
  const chosen = (name: string) => new Input(values.record()[name] || undefined);
  const assignee = state.users.get(chosen('assignee').field('value').text(''));
  const topics = chosen('topics')
    .list()
    .map((topic) => topic.field('value').text());
  // Facts that do not apply are false or undefined here and are dropped when the lines are joined.
  // An urgent task of high priority without assignee or topics gives "Priority: high" and "It
  // cannot wait.".
  const facts = [
    `Priority: ${chosen('priority').field('value').text('normal')}`,
    values.field('urgent').flag() && 'It cannot wait.',
    assignee && `For @${assignee.username}`,
    topics.length > 0 && `About ${topics.join(', ')}`,
  ];
  // The bot is the author, but the right to post is checked for the person who made the call. That
  // check runs while the argument is built, so a refusal leaves no post behind.
  createPost(state, {
    channel_id: writableChannel(call, channel.id, 'create_post').id,
    user_id: botOf(call).id,
    message: `New task: **${title}**`,
    props: {
      task: title,
      app_bindings: [
        {
          ...APP,
          location: AppBindingLocations.POST_MENU_ITEM,
          label: title,
          description: facts.filter(Boolean).join('\n'),
          bindings: [
            {location: 'done', label: 'Done', submit: {path: '/done'}},
            {location: 'copy', label: 'Add another', form: NEW_TASK},
            {
              location: 'priority',
              label: 'Set the priority',
              bindings: PRIORITIES.map(({label, value}) => ({label, location: value, submit: {path: '/priority'}})),
            },
          ],
        },
      ],
    },
  });
  // The new post shows the result by itself, so the reply has no text.
  return {};
}

function listTasks({state, channel}: Call): AppCallResponse {
  // Deleting a task's post also takes the task off this list. With no titles the joined text is
  // empty, and the sentence below is shown instead.
  const titles = state.posts
    .all()
    .filter(({channel_id, delete_at, props}) => channel_id === channel.id && !delete_at && props.task)
    .map(({props}) => `- ${String(props.task)}`);
  return {text: titles.join('\n') || 'There are no tasks in this channel.'};
}

/** This form has a field of each kind that the form for a task lacks. */
function meeting(values: Input): AppForm {
  // Nothing is chosen when the form first opens, so it starts with the office. A change of place
  // asks for the form again with the current values; "online" then swaps the hint for a required
  // channel, and the title is copied over so that it is not lost.
  const isOnline = values.field('place').text('') === 'online';
  return {
    title: 'Plan a meeting',
    header: 'It shows in the calendar of **everybody** in the channel.',
    fields: [
      {...TITLE, value: values.field('title').text('')},
      {
        name: 'place',
        type: RADIO,
        label: 'place',
        modal_label: 'Place',
        options: [
          {label: 'In the office', value: 'office'},
          {label: 'Online', value: 'online'},
        ],
        value: isOnline ? 'online' : 'office',
        refresh: true,
      },
      isOnline
        ? {name: 'channel', type: CHANNEL, label: 'channel', modal_label: 'Call in', is_required: true}
        : {name: 'hint', type: MARKDOWN, description: 'The kitchen is free **after 14:00**.'},
      {name: 'day', type: DATE, label: 'day', modal_label: 'Day', min_date: 'today'},
      {name: 'reminder', type: DATETIME, label: 'reminder', modal_label: 'Remind me', time_interval: 30},
      {name: 'notes', type: TEXT, subtype: 'textarea', label: 'notes', modal_label: 'Notes'},
      {
        name: 'guests',
        type: STATIC_SELECT,
        label: 'guests',
        options: [
          {label: 'Plan it', value: 'nobody'},
          {label: 'Plan it and tell everybody', value: 'everybody'},
        ],
      },
    ],
    submit_buttons: 'guests',
    source: {path: '/meeting'},
    submit: {path: '/meeting/plan'},
  };
}

function prefilled(form: AppForm, values: Record<string, string>): AppForm {
  // Builds new objects, because NEW_TASK is shared by all callers and must keep its own defaults.
  // A field without an entry in the values keeps what it had.
  return {...form, fields: form.fields?.map((field) => ({...field, value: values[field.name ?? ''] ?? field.value}))};
}

function firstLineOf({message}: RawPost): string {
  // The message "Call Ann\nby noon" gives "Call Ann"; one without a line break is returned whole.
  return message.split('\n', 1)[0];
}

function botOf({state}: Context) {
  // The bot is created the first time it is needed and found by its name from then on, so all
  // tasks have the same author.
  return findUserByName(state, BOT.username) ?? createUser(state, BOT);
}
