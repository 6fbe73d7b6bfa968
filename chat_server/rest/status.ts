/*
 * Reads and sets users' availability and their custom status, and remembers recently used custom
 * statuses. The current custom status is a JSON string in the user's props, while the recent ones
 * are a JSON list in a preference, so clearing the current one leaves the recent list as it is.
 */
import type {UserCustomStatus} from '@/types/user';

import type {Input} from '../http/input';
import {OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {ownUser} from '../state/access';
import {preferenceOf, savePreferences} from '../state/preference';
import {chooseStatus, STATUSES, statusOf} from '../state/status';
import {updateUser} from '../state/user';

const RECENT = {category: 'custom_status', name: 'recent_custom_statuses'};
const MAX_RECENT = 5;

export const statusRoutes = [
  route('POST /users/status/ids', ({state, body}) => state.users.pick(body.texts()).map(({id}) => statusOf(state, id))),
  route('GET /users/:userId/status', ({state, params}) => statusOf(state, state.users.require(params.userId).id)),
  route('PUT /users/:userId/status', (context) => {
    const {state, body} = context;
    return chooseStatus(
      state,
      ownUser(context).id,
      body.field('status').oneOf(STATUSES),
      body.field('dnd_end_time').number(0),
    );
  }),

  route('PUT /users/me/status/custom', (context) => {
    const {state, me, body} = context;
    const status = readCustomStatus(body);
    // Spreading me.props first keeps the user's other props, which the new props object would
    // otherwise drop.
    updateUser(state, me, {props: {...me.props, customStatus: JSON.stringify(status)}});
    saveRecent(context, [status, ...recentWithout(context, status)]);
    return OK;
  }),
  route('DELETE /users/me/status/custom', ({state, me}) => {
    updateUser(state, me, {props: {...me.props, customStatus: ''}});
    return OK;
  }),
  route('POST /users/me/status/custom/recent/delete', (context) => {
    saveRecent(context, recentWithout(context, readCustomStatus(context.body)));
    return OK;
  }),
];

function readCustomStatus(body: Input): UserCustomStatus {
  return body.textFields('emoji', 'text', 'duration', 'expires_at');
}

/**
 * Statuses count as the same when their text matches, whatever their emoji or duration. The
 * fallback '[]' covers a user with nothing saved, since JSON.parse throws on an empty string.
 */
function recentWithout({state, me}: Context, {text}: UserCustomStatus): UserCustomStatus[] {
  const recent: UserCustomStatus[] = JSON.parse(preferenceOf(state, me.id, RECENT.category, RECENT.name) || '[]');
  return recent.filter((status) => status.text !== text);
}

function saveRecent({state, me}: Context, statuses: UserCustomStatus[]): void {
  // The newest comes first, so the cut drops the oldest: a sixth text pushes out the last of five,
  // while reusing one of the five just moves it to the front.
  savePreferences(state, me.id, [{...RECENT, value: JSON.stringify(statuses.slice(0, MAX_RECENT))}]);
}
