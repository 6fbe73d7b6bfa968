/*
 * Reads, saves and deletes a user's own preferences. Both writing routes let ownUser check the
 * caller first and then read the body through readPreferences, which gives the whole list or
 * throws, so nothing of a refused request is stored.
 */
import type {RawPreference} from '@/types/preference';

import {forbidden, invalid} from '../http/errors';
import {OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {ownUser} from '../state/access';
import {deletePreferences, savePreferences} from '../state/preference';

const MAX_PER_REQUEST = 100;

export const preferenceRoutes = [
  route('GET /users/:userId/preferences', (context) => context.state.preferences.valuesOf(ownUser(context).id)),
  route('PUT /users/:userId/preferences', (context) => {
    savePreferences(context.state, ownUser(context).id, readPreferences(context));
    return OK;
  }),
  route('POST /users/:userId/preferences/delete', (context) => {
    deletePreferences(context.state, ownUser(context).id, readPreferences(context));
    return OK;
  }),
];

function readPreferences({body, params}: Context<'userId'>): RawPreference[] {
  // An entry may lack `value`, which suits deletion, as it shares this reader.
  const preferences = body.list().map((entry) => ({
    user_id: entry.field('user_id').text(),
    category: entry.field('category').text(),
    name: entry.field('name').text(''),
    value: entry.field('value').text(''),
  }));
  // The limit is inclusive: 100 entries pass, 101 are refused.
  if (preferences.length === 0 || preferences.length > MAX_PER_REQUEST) {
    throw invalid('preferences');
  }
  // One entry that names somebody else refuses the whole list.
  if (preferences.some((preference) => preference.user_id !== params.userId)) {
    throw forbidden();
  }
  return preferences;
}
