/*
 * Fills the state with run templates and with runs started from them, both finished and current. A
 * plan is written once and used twice: `addTactora` reduces it to a template, and `start` turns it
 * into tasks with people and dates. Runs are created with the state's clock set back, so that they
 * seem to have begun days ago. The channels, their members and the people named in the plans have
 * to exist before `seedRuns` is called, because it looks them up.
 */
import {DAY, HOUR} from '@/constants/durations';
import type {RawChannel} from '@/types/channel';
import type {RawRunPropertyField} from '@/types/tactora';

import type {Cast} from '../cast';
import {newId} from '../state/ids';
import {createRun, enableRuns, finishRun, postStatus, setRunValue, type Tactora, type Task} from '../state/run';
import type {ChatState} from '../state/state';
import {NEWCOMER} from './people';

/** Who does a task, and when it is due in hours from now. */
type TaskPlan = Partial<Task> & {title: string; by?: string; due?: number};
type Plan = Array<{title: string; items: TaskPlan[]}>;

/** `place` names the channel, `owner` the user. */
type Start = {name: string; place: string; owner: string; daysAgo: number};

/**
 * Spread into a task to mark it as done. `as const` keeps the type of the state at the literal
 * 'closed' instead of widening it to string.
 */
const DONE = {state: 'closed'} as const;

/**
 * `due` counts from the moment of seeding, not from the start of the run: -2 was due two hours
 * ago, 26 is due tomorrow. The two tasks with the condition 'Risk is High' show both outcomes for
 * a run whose risk is medium: one is hidden, the other stays visible because it was modified.
 */
const RELEASE: Plan = [
  {
    title: 'Build',
    items: [
      {title: 'Merge the last features', by: 'linh', ...DONE},
      {title: 'Send the texts to the translators', by: 'tom', ...DONE},
      {
        title: 'Raise the version number',
        by: 'huy',
        description: 'In `app.json` only. The build number follows by itself.',
        ...DONE,
      },
      {
        title: 'Build the release candidate',
        by: 'huy',
        command: '/echo The release candidate is being built.',
        ...DONE,
      },
    ],
  },
  {
    title: 'Test',
    items: [
      {title: 'Test pass on phones', by: 'priya', due: -20, ...DONE},
      {title: 'Test pass on tablets', by: 'priya', due: 3, state: 'in_progress'},
      {
        title: 'Go through the app without a network',
        by: NEWCOMER,
        due: -2,
        description: 'Sign in, write, go offline, write again, come back. The steps are in the **test plan** bookmark.',
      },
      {title: 'Compare the start-up time with 2.3', by: NEWCOMER, due: 8},
      {title: 'Test with a screen reader', by: 'sofia', due: 26},
      {title: 'Try the update on the oldest phone', state: 'skipped'},
      {
        title: 'Repeat the security review',
        by: 'duc',
        condition_action: 'shown_because_modified',
        condition_reason: 'Risk is High',
      },
      {title: 'Ask the data protection officer', condition_action: 'hidden', condition_reason: 'Risk is High'},
    ],
  },
  {
    title: 'Publish',
    items: [
      {title: 'Write the release notes', by: 'tom', due: 24},
      {title: 'Have support read the release notes', by: 'jonas', due: 28},
      {title: 'Roll out to ten percent of users', by: 'linh', due: 48},
      {
        title: 'Watch crashes for four hours',
        by: 'huy',
        due: 52,
        description: 'Stop above **0.5 percent** of sessions.',
      },
      {title: 'Roll out to everybody', by: 'linh', due: 54},
      {title: 'Tell the company', command: '/echo :tada: The new version is out!', due: 55},
    ],
  },
];

const FIRST_WEEK: Plan = [
  {
    title: 'First day',
    items: [
      {title: 'Bring laptop and phone', by: 'thao', ...DONE},
      {title: 'Show the office and the good coffee', by: 'huy', ...DONE},
      {title: 'Put a picture into your profile', by: NEWCOMER},
    ],
  },
  {
    title: 'First week',
    items: [
      {title: 'Lunch with the team', by: 'sofia', due: 22},
      {title: 'Give access to the build server', by: 'duc', state: 'in_progress'},
      {title: 'Talk about the first month', by: 'linh', due: 50},
    ],
  },
];

/**
 * The keys have to equal the field names given to `addField`, which finds the options by them. A
 * field without a key here, such as 'Release manager', gets no options.
 */
const CHOICES = {
  Platforms: ['Android', 'Browser'],
  Risk: ['Low', 'Medium', 'High'],
};

/** Two runs in which the newcomer takes part, some that are finished, and the templates for more. */
export function seedRuns(state: ChatState, cast: Cast, channel: (name: string) => RawChannel): void {
  enableRuns(state);
  // The team of this one channel is used for every template and run, also for the run that takes
  // place in 'town-square'.
  const {team_id} = channel('mobile-app');
  // Saves a template. `start` can override the defaults above it, such as `public` and `members`,
  // but not the checklists, which come after it and are always made from the plan. Only title,
  // description and command of a task are copied: who does it, when it is due and its state belong
  // to a run.
  const addTactora = (title: string, description: string, plan: Plan, start: Partial<Tactora> = {}): Tactora =>
    state.tactoras.save({
      id: newId(),
      title,
      description,
      team_id,
      public: true,
      last_run_at: 0,
      members: null,
      ...start,
      checklists: plan.map((list) => ({
        title: list.title,
        items: list.items.map((item) => ({title: item.title, description: item.description, command: item.command})),
      })),
    });

  // Creates a run from a template, in the past. The plan is passed separately from the template,
  // so one template can have runs in different states.
  const start = (tactora: Tactora, plan: Plan, {name, place, owner, daysAgo}: Start) => {
    const {id: channel_id} = channel(place);
    // A task without a person yields an empty array, which `flatMap` drops.
    const people = [owner, NEWCOMER, ...plan.flatMap(({items}) => items.flatMap(({by}) => by ?? []))];
    // The set removes repeated people: 'tom' owns the release and has tasks in it, but must be
    // listed once.
    const members = [...new Set(people.map((person) => cast.user(person).id))];
    const checklists = plan.map((list) => ({title: list.title, items: list.items.map((item) => toTask(cast, item))}));
    // Inside the callback `state.clock.now()` gives the time `daysAgo` days back, so the
    // template's last run and the new run get the same past date. As each start overwrites
    // `last_run_at`, the runs of a template are started from the oldest to the newest. Only
    // members of the channel become participants; somebody else keeps the assigned task without
    // taking part.
    return state.clock.at(Date.now() - daysAgo * DAY, () => {
      tactora.last_run_at = state.clock.now();
      return createRun(
        state,
        {
          tactora_id: tactora.id,
          name,
          channel_id,
          team_id,
          owner_user_id: cast.user(owner).id,
          participant_ids: members.filter((id) => state.channelMembers.has(channel_id, id)),
        },
        checklists,
      );
    });
  };

  const release = addTactora('Release', 'From the last merge to the last user', RELEASE);
  const welcome = addTactora('New colleague', 'What makes a first week good', FIRST_WEEK);
  addTactora(
    'Incident',
    'Keep calm, and tell others',
    [
      {title: 'Now', items: [{title: 'Tell support'}, {title: 'Find out who is affected'}, {title: 'Mend it'}]},
      {title: 'Afterwards', items: [{title: 'Write down what happened'}]},
    ],
    {
      public: false,
      members: [{user_id: cast.user(NEWCOMER).id}],
      channel_mode: 'create_new_channel',
      channel_name_template: 'Incident',
      run_summary_template_enabled: true,
      run_summary_template: 'Since when, where, and who has noticed it?',
    },
  );

  // Copies each task and closes it, whether it was open, in progress or skipped. RELEASE itself
  // stays as it is, since the current run still needs it.
  const everythingDone = RELEASE.map(({title, items}) => ({title, items: items.map((item) => ({...item, ...DONE}))}));
  for (const [index, version] of ['2.0', '2.1', '2.2', '2.3'].entries()) {
    // Gives 80, 60, 40 and 20 days for the four versions. Each run is finished four days after its
    // start, so 2.0 ends 76 days ago.
    const daysAgo = 80 - index * 20;
    const finished = start(release, everythingDone, {
      name: `Release ${version}`,
      place: 'mobile-app',
      owner: 'tom',
      daysAgo,
    });
    state.clock.at(Date.now() - (daysAgo - 4) * DAY, () => finishRun(state, finished));
  }
  start(welcome, FIRST_WEEK, {name: 'Welcome, Mai!', place: 'town-square', owner: 'thao', daysAgo: 3});

  const current = start(release, RELEASE, {name: 'Release 2.4', place: 'mobile-app', owner: 'tom', daysAgo: 2});
  current.summary = 'Better **offline mode** and new empty screens. Harbour Logistics waits for it.';
  // The fields are set before their values, which refer to them by id. The destructuring below
  // relies on the order of this array.
  current.property_fields = [
    addField(current.id, 'Release manager', 'text', 0),
    addField(current.id, 'Risk', 'select', 1),
    addField(current.id, 'Platforms', 'multiselect', 2),
  ];
  const [manager, risk, platforms] = current.property_fields;
  setRunValue(state, current, manager.id, 'Tom');
  // A choice is stored by the id of its option, which is the name in lower case: 'medium' for
  // 'Medium'. A multiselect takes a list of such ids, and a text field the text itself.
  setRunValue(state, current, risk.id, 'medium');
  setRunValue(state, current, platforms.id, ['android', 'browser']);
  state.clock.at(Date.now() - 5 * HOUR, () =>
    postStatus(state, current, cast.user('tom'), 'Phones are done, tablets follow today. We are **on time**.', 86_400),
  );
}

/**
 * Takes `by` and `due` out of the plan and puts an id and a timestamp in their place; the rest is
 * passed on unchanged. Without a person the id is '', and without a due time the date is 0. It
 * reads the real time rather than the state's clock, so `due: 3` means three hours from now even
 * in a run that began two days ago.
 */
function toTask(cast: Cast, {by, due, ...task}: TaskPlan) {
  return {
    ...task,
    assignee_id: by ? cast.user(by).id : '',
    due_date: due ? Date.now() + due * HOUR : 0,
    completed_at: task.state === 'closed' ? Date.now() - DAY : 0,
  };
}

/**
 * Only builds the field; the caller has to put it into the run. An option such as 'High' becomes
 * {id: 'high', name: 'High'}.
 */
function addField(runId: string, name: string, type: string, sortOrder: number): RawRunPropertyField {
  const now = Date.now();
  const options = name in CHOICES ? CHOICES[name as keyof typeof CHOICES] : [];
  return {
    id: newId(),
    group_id: '',
    name,
    type,
    target_id: runId,
    target_type: 'run',
    create_at: now,
    update_at: now,
    delete_at: 0,
    attrs: {sort_order: sortOrder, options: options.map((option) => ({id: option.toLowerCase(), name: option}))},
  };
}
