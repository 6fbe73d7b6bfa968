/*
 * Serves the plugin's tactoras and the runs started from them: listing, starting, editing and
 * finishing runs, and working through their checklists. Requests on an existing run pass through a
 * chain of lookups, from readableRun to editableRun, editableChecklist and editableTask, where
 * each step builds on the checks of the one before. The handlers then leave the change itself to
 * the functions of the run state and mostly answer with OK.
 */
import {DAY} from '@/constants/durations';
import {TACTORAS_PLUGIN_ID} from '@/constants/plugins';
import {TACTORA_RUN_FINISHED} from '@/constants/tactora';

import {ApiError, forbidden, found, invalid, notFound} from '../http/errors';
import {created, OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {can, canRead, permittedTeam, privacyOf, readableChannel, writableChannel} from '../state/access';
import {createChannel} from '../state/channel';
import {addToChannel} from '../state/member';
import {
  addTask,
  createRun,
  deleteTask,
  describeRun,
  finishRun,
  postStatus,
  renameChecklist,
  type Run,
  setRunValue,
  setTaskState,
  updateRun,
  updateTask,
} from '../state/run';
import {matchesTerm} from '../state/words';
import {runCommand} from './command';

/** When the first status update of a run is due, in nanoseconds. */
const FIRST_REMINDER = DAY * 1e6;

/**
 * Shared start of the task paths. Its parameter names must match those in TaskContext, because
 * editableTask reads them from params.
 */
const TASK = '/runs/:runId/checklists/:checklist/item/:item';

/** The plugin's own routes. Checklists and tasks are named by their place, counted from 0. */
export const tactoraRoutes = [
  route('GET /tactoras', (context) => {
    const {state, query} = context;
    requirePlugin(context);
    const team = permittedTeam(context, query.text('team_id'));
    const runs = state.runs.all();
    // The map builds new objects without the checklists and with a count of unfinished runs. The
    // sort below therefore reorders a fresh array and not the stored tactoras.
    const tactoras = state.tactoras
      .all()
      .filter((tactora) => tactora.team_id === team.id && matchesTerm(query.text('search_term'), tactora.title))
      .map(({checklists: _checklists, ...tactora}) => ({
        ...tactora,
        active_runs: runs.filter((run) => run.tactora_id === tactora.id && !run.end_at).length,
      }));
    if (query.text('sort') === 'last_run_at') {
      tactoras.sort((a, b) => b.last_run_at - a.last_run_at);
    }
    return pageOf(context, tactoras);
  }),

  route('GET /runs', (context) => {
    const {state, query} = context;
    requirePlugin(context);
    const [channelId, teamId, participantId] = ['channel_id', 'team_id', 'participant_id'].map((name) =>
      query.text(name),
    );
    // Dropping empty pieces matters because splitting an empty text gives one empty piece, which
    // would match no run. With none left, runs of every status pass.
    const statuses = query.text('statuses').split(',').filter(Boolean);
    const runs = state.runs
      .all()
      .filter((run) => canRead(context, state.channels.require(run.channel_id)))
      .filter((run) => run.update_at >= query.number('since'))
      .filter((run) => !channelId || run.channel_id === channelId)
      .filter((run) => !teamId || run.team_id === teamId)
      .filter((run) => !participantId || run.participant_ids.includes(participantId))
      .filter((run) => statuses.length === 0 || statuses.includes(run.current_status))
      .sort((a, b) => a.create_at - b.create_at);
    // The list is already sorted by creation time, oldest first, so reversing it gives newest
    // first. This has to happen before paging, or only the order within a page would change.
    if (query.text('direction') === 'desc') {
      runs.reverse();
    }
    return pageOf(context, runs.map(describeRun));
  }),

  route('POST /runs', (context) => {
    const {state, me, body} = context;
    requirePlugin(context);
    const name = body.field('name').text().trim();
    if (!name) {
      throw invalid('name');
    }
    // A run may start without a tactora. A given id must exist, and this is checked before a
    // channel is created for the run.
    const tactoraId = body.field('tactora_id').text('');
    const tactora = tactoraId ? state.tactoras.require(tactoraId) : undefined;
    const channel = channelForRun(context, name);
    const owner = state.users.require(body.field('owner_user_id').text());
    // The owner joins the channel because access to a run goes through its channel: readableRun
    // asks for read access there first, even for the owner.
    addToChannel(state, channel, owner, me);
    if (tactora) {
      tactora.last_run_at = state.clock.now();
    }
    const description = body.field('description').text('');
    // The description also serves as the first summary. The Set keeps a user who starts a run for
    // themselves from being listed twice as participant. Without a tactora there is no reminder,
    // and the run begins with one empty checklist.
    const run = createRun(
      state,
      {
        tactora_id: tactoraId,
        name,
        description,
        summary: description,
        previous_reminder: tactora ? FIRST_REMINDER : 0,
        owner_user_id: owner.id,
        participant_ids: [...new Set([owner.id, me.id])],
        team_id: channel.team_id,
        channel_id: channel.id,
      },
      tactora?.checklists ?? [{title: 'Checklist', items: []}],
    );
    return created(describeRun(run));
  }),

  route('GET /runs/:runId', (context) => describeRun(readableRun(context))),
  route('GET /runs/:runId/metadata', (context) => ({followers: readableRun(context).followers})),
  route('PATCH /runs/:runId', (context) => {
    const run = editableRun(context);
    // A missing name is fine and leaves the name alone, but one that is given must not be blank: '
    // ' trims to '' and is refused.
    const changes = context.body.textFields('name', 'summary');
    if (changes.name?.trim() === '') {
      throw invalid('name');
    }
    updateRun(context.state, run, changes);
    return OK;
  }),
  route('POST /runs/:runId/owner', (context) => {
    const {state, body} = context;
    const run = editableRun(context);
    const owner = state.users.require(body.field('owner_id').text());
    // The new owner also becomes a participant. Nobody is removed, so a former owner who is listed
    // as participant can still edit the run.
    updateRun(state, run, {
      owner_user_id: owner.id,
      participant_ids: [...new Set([...run.participant_ids, owner.id])],
    });
    return OK;
  }),
  route('PUT /runs/:runId/finish', (context) => {
    finishRun(context.state, editableRun(context));
    return OK;
  }),
  route('POST /runs/:runId/update-status-dialog', (context) => {
    const {state, me, body} = context;
    const run = editableRun(context);
    const submission = body.field('submission');
    const message = submission.field('message').text().trim();
    if (!message) {
      throw invalid('message');
    }
    // The update is posted before the run may be finished, so it belongs to a run still in
    // progress. A reminder that is empty or not a number becomes 0, since Number gives 0 or NaN
    // and both fall through to the last operand.
    postStatus(state, run, me, message, Number(submission.field('reminder').text('')) || 0);
    if (submission.field('finish_run').flag()) {
      finishRun(state, run);
    }
    return OK;
  }),

  route('GET /runs/:runId/property_fields', (context) => readableRun(context).property_fields),
  route('GET /runs/:runId/property_values', (context) => readableRun(context).property_values),
  route('PUT /runs/:runId/property_fields/:fieldId/value', (context) => {
    const {state, params, body} = context;
    const run = editableRun(context);
    const field = found(
      run.property_fields.find(({id}) => id === params.fieldId),
      'property_field',
    );
    // A multiselect field takes a list of texts, other types a single text, where a missing value
    // is read as empty.
    const value = body.field('value');
    return setRunValue(state, run, field.id, field.type === 'multiselect' ? value.texts() : value.text(''));
  }),

  route('PUT /runs/:runId/checklists/:checklist/rename', (context) => {
    const {run, checklist} = editableChecklist(context);
    renameChecklist(context.state, run, checklist, requiredTitle(context));
    return OK;
  }),
  route('POST /runs/:runId/checklists/:checklist/add', (context) => {
    const {run, checklist} = editableChecklist(context);
    const title = requiredTitle(context);
    addTask(context.state, run, checklist, {title, description: context.body.field('description').text('')});
    return created(OK);
  }),

  route(`PUT ${TASK}`, (context) => {
    const fields = {title: requiredTitle(context), description: context.body.field('description').text('')};
    return changeTask(context, fields);
  }),
  route(`DELETE ${TASK}`, (context) => {
    const {run, checklist, task} = editableTask(context);
    deleteTask(context.state, run, checklist, task);
    return OK;
  }),
  route(`PUT ${TASK}/state`, (context) =>
    changeState(context, context.body.field('new_state').oneOf(['', 'in_progress', 'closed', 'skipped'])),
  ),
  route(`PUT ${TASK}/skip`, (context) => changeState(context, 'skipped')),
  route(`PUT ${TASK}/restore`, (context) => changeState(context, '')),
  route(`PUT ${TASK}/command`, (context) => changeTask(context, {command: context.body.field('command').text()})),
  route(`PUT ${TASK}/assignee`, (context) => {
    // An empty id takes the assignee away, so only a non-empty one is looked up among the users.
    // The time of the change is recorded in both cases.
    const assigneeId = context.body.field('assignee_id').text();
    if (assigneeId) {
      context.state.users.require(assigneeId);
    }
    return changeTask(context, {assignee_id: assigneeId, assignee_modified: context.state.clock.now()});
  }),
  route(`PUT ${TASK}/duedate`, (context) => changeTask(context, {due_date: context.body.field('due_date').number(0)})),
  route(`POST ${TASK}/run`, (context) => {
    const {state} = context;
    const {run, checklist, task} = editableTask(context);
    // The command is the one stored with the task, not one from the request. It runs in the run's
    // channel, where the user needs the right to use slash commands. The time of the last run is
    // written afterwards, so a command that throws leaves it unchanged.
    if (!task.command) {
      throw invalid('command');
    }
    const channel = writableChannel(context, run.channel_id, 'use_slash_commands');
    const {trigger_id} = runCommand(context, task.command, {channel, teamId: run.team_id, rootId: ''});
    updateTask(state, run, {checklist, task}, {command_last_run: state.clock.now()});
    return {trigger_id};
  }),
];

/**
 * Each type adds a path parameter to the one before, which lets a handler for a task pass its
 * context on to the helpers for checklists and runs.
 */
type RunContext = Context<'runId'>;
type ChecklistContext = Context<'runId' | 'checklist'>;
type TaskContext = Context<'runId' | 'checklist' | 'item'>;

function requirePlugin({state}: Context) {
  if (!state.pluginManifests.get(TACTORAS_PLUGIN_ID)) {
    throw notFound('plugin');
  }
}

/**
 * Wraps one page with its totals; pages count from 0. With 130 items and 60 per page there are 3
 * pages: page 1 has more, since 2 < 3, and page 2 has not. The fallback to 60 also keeps a
 * per_page of 0 from dividing by zero. The items are cut by query.page, so both must use the same
 * page size for the totals to fit.
 */
function pageOf<Item>({query}: Context, all: Item[]) {
  const perPage = query.number('per_page') || 60;
  const pageCount = Math.ceil(all.length / perPage);
  return {
    items: query.page(all),
    total_count: all.length,
    page_count: pageCount,
    has_more: query.number('page') + 1 < pageCount,
  };
}

/** Returns the channel that the request names, or creates one if the run is to have its own. */
function channelForRun(context: Context, name: string) {
  const {state, me, body} = context;
  const isPublic = body.field('create_public_run');
  const channelId = body.field('channel_id').text('');
  // A named channel is used only if create_public_run is absent. Once that field is given, even as
  // false, a new channel is made: public for true, private for false. The type also picks the
  // permission that the team must grant.
  if (channelId && !isPublic.isGiven) {
    return writableChannel(context, channelId, 'create_post');
  }
  const type = isPublic.flag() ? 'O' : 'P';
  const team = permittedTeam(context, body.field('team_id').text(), `create_${privacyOf({type})}_channel`);
  return createChannel(state, me, {team_id: team.id, display_name: name, type});
}

/**
 * Reading a run needs the plugin, an existing run and read access to its channel, checked in this
 * order.
 */
function readableRun(context: RunContext): Run {
  requirePlugin(context);
  const run = context.state.runs.require(context.params.runId);
  readableChannel(context, run.channel_id);
  return run;
}

function editableRun(context: RunContext): Run {
  const run = readableRun(context);
  const {me} = context;
  // Being able to read the channel is not enough for a change: the user must own the run, take
  // part in it or manage the system. A finished run refuses changes even from those.
  if (![run.owner_user_id, ...run.participant_ids].includes(me.id) && !can(context, 'manage_system')) {
    throw forbidden();
  }
  if (run.current_status === TACTORA_RUN_FINISHED) {
    throw new ApiError(400, 'tactoras.run.finished', 'This run is finished.');
  }
  return run;
}

function editableChecklist(context: ChecklistContext) {
  const run = editableRun(context);
  // A position that is out of range or not a number yields undefined here, which found turns into
  // an error for the checklist.
  return {run, checklist: found(run.checklists[Number(context.params.checklist)], 'checklist')};
}

/** The task that the path names by its position. Tasks that a condition hides are not counted. */
function editableTask(context: TaskContext) {
  const {run, checklist} = editableChecklist(context);
  // A hidden task that was completed still counts. With tasks A, B and C and B hidden, position 1
  // is C; once B has a completion time, position 1 is B. Clients must count the same way, or a
  // change hits the wrong task.
  const shown = checklist.items.filter((item) => item.condition_action !== 'hidden' || item.completed_at);
  return {run, checklist, task: found(shown[Number(context.params.item)], 'checklist_item')};
}

function changeTask(context: TaskContext, fields: Parameters<typeof updateTask>[3]) {
  // The rest, place, holds the checklist and the task, which is how updateTask and setTaskState
  // are told what to change.
  const {run, ...place} = editableTask(context);
  updateTask(context.state, run, place, fields);
  return OK;
}

function changeState(context: TaskContext, taskState: Parameters<typeof setTaskState>[3]) {
  const {run, ...place} = editableTask(context);
  setTaskState(context.state, run, place, taskState);
  return OK;
}

/**
 * Trims before testing, so a title of spaces is refused and a valid one is stored without spaces
 * around it.
 */
function requiredTitle({body}: Context): string {
  const title = body.field('title').text().trim();
  if (!title) {
    throw invalid('title');
  }
  return title;
}
