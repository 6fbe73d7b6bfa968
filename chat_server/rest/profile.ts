/*
 * Serves accounts: sign-up by invitation to a team, profile changes, demotion to guest, pictures
 * and custom attributes. Sign-up and changeProfile share readProfile, which picks the accepted
 * fields from the body, and checkUsername, which must run before a new name is stored. Pictures
 * are kept by user id in state.pictures, and uploading or removing one also updates
 * last_picture_update on the user.
 */
import type {RawUser, UserTimezone} from '@/types/user';

import {ApiError, invalid} from '../http/errors';
import type {Input} from '../http/input';
import {readForm} from '../http/multipart';
import {created, download, OK} from '../http/reply';
import {type Context, openRoute, route} from '../http/router';
import {drawAvatar} from '../pictures/drawings';
import {measurePicture} from '../pictures/measure';
import {demand, ownUser} from '../state/access';
import {changeRoles} from '../state/administration';
import {publish} from '../state/events';
import type {ChatState} from '../state/state';
import {chooseStatus} from '../state/status';
import {addToTeam} from '../state/team';
import {createUser, findUserByName, updateUser} from '../state/user';

export const profileRoutes = [
  openRoute('POST /users', ({state, query, body}) => {
    // The invitation is looked up first, so an unknown one ends the request before an account is
    // made.
    const team = state.teams.requireWhere(({invite_id}) => invite_id === query.text('iid'));
    const username = body.field('username').text();
    checkUsername(state, username);
    // readProfile doesn't pick up the password, so it is added here, and changeProfile can't
    // change it by way of the body.
    const user = createUser(state, {...readProfile(body), username, password: body.field('password').text()});
    addToTeam(state, team, user);
    return created(user);
  }),
  route('PUT /users/:userId', changeProfile),
  route('PUT /users/:userId/patch', changeProfile),

  route('POST /users/:userId/demote', (context) => {
    const {state, params} = context;
    // Demanded before the user is looked up, so a caller without the permission gets the same
    // refusal whether or not the id exists.
    demand(context, 'manage_system');
    changeRoles(state, state.users.require(params.userId), 'system_guest');
    return OK;
  }),

  route('GET /users/:userId/image', ({state, params}) => {
    const user = state.users.require(params.userId);
    // The drawn avatar is stored below, so this route needn't draw it again until an upload
    // replaces it or DELETE removes it.
    const picture = state.pictures.get(user.id) ?? {bytes: drawAvatar(user.username), mimeType: 'image/png'};
    state.pictures.set(user.id, picture);
    return download(picture.bytes, picture.mimeType);
  }),
  route('GET /users/:userId/image/default', ({state, params}) =>
    download(drawAvatar(state.users.require(params.userId).username), 'image/png'),
  ),
  route('POST /users/:userId/image', (context) => {
    const {state, request} = context;
    const user = ownUser(context);
    const bytes = readForm(request).find((part) => part.name === 'image')?.bytes;
    // Measuring also serves as the check that the bytes are a picture, and the stored type comes
    // from the bytes, not from what the form says.
    const measures = bytes && measurePicture(bytes);
    if (!measures) {
      throw invalid('image');
    }
    state.pictures.set(user.id, {bytes, mimeType: measures.mimeType});
    updateUser(state, user, {last_picture_update: state.clock.now()});
    return OK;
  }),
  route('DELETE /users/:userId/image', (context) => {
    const user = ownUser(context);
    // With nothing stored, the next request for the image draws an avatar again.
    context.state.pictures.delete(user.id);
    updateUser(context.state, user, {last_picture_update: 0});
    return OK;
  }),

  route('GET /custom_profile_attributes/fields', ({state}) => state.profileFields.all()),
  route(
    'GET /users/:userId/custom_profile_attributes',
    ({state, params}) => state.profileValues.get(params.userId) ?? {},
  ),
  route('PATCH /custom_profile_attributes/values', ({state, me, body}) => {
    const values = body.record();
    // All ids are checked before anything is stored, so one unknown field leaves the values as
    // they were. The new values are then laid over the old: {a: 1, b: 2} patched with {b: 3}
    // becomes {a: 1, b: 3}.
    Object.keys(values).forEach((fieldId) => state.profileFields.require(fieldId));
    state.profileValues.set(me.id, {...state.profileValues.get(me.id), ...values});
    publish(state, 'custom_profile_attributes_values_updated', {user_id: me.id, values});
    return values;
  }),
];

function changeProfile(context: Context<'userId'>): RawUser {
  const user = ownUser(context);
  const changes = readProfile(context.body);
  // An unchanged name must skip the check, as findUserByName would find this very user and report
  // the name as taken.
  if (changes.username !== undefined && changes.username !== user.username) {
    checkUsername(context.state, changes.username);
  }
  // Compares the automatic reply before and after the changes. Without notify_props in the body
  // both sides read the same old value, so the status is left alone; going from 'false' to 'true'
  // sets 'ooo', and the way back sets 'online'.
  const [wasReplying, isReplying] = [user, {...user, ...changes}].map(
    ({notify_props}) => notify_props?.auto_responder_active === 'true',
  );
  if (wasReplying !== isReplying) {
    chooseStatus(context.state, user.id, isReplying ? 'ooo' : 'online');
  }
  return updateUser(context.state, user, changes);
}

function readProfile(body: Input): Partial<RawUser> {
  const [notifyProps, props, timezone] = ['notify_props', 'props', 'timezone'].map((name) => body.field(name));
  // Spreading `false` adds no key, so a group that wasn't sent is absent. A key holding undefined
  // would hide the user's old value when changeProfile spreads the changes over it.
  return {
    ...body.textFields('username', 'email', 'first_name', 'last_name', 'nickname', 'position', 'locale'),
    ...(notifyProps.isGiven && {notify_props: notifyProps.textFields()}),
    ...(props.isGiven && {props: props.record()}),
    ...(timezone.isGiven && {timezone: readTimezone(timezone)}),
  };
}

function readTimezone(timezone: Input): UserTimezone {
  // String makes true and 'true' the same, as the flag is kept as text.
  return {
    useAutomaticTimezone: String(timezone.record().useAutomaticTimezone),
    automaticTimezone: timezone.field('automaticTimezone').text(''),
    manualTimezone: timezone.field('manualTimezone').text(''),
  };
}

function checkUsername(state: ChatState, username: string): void {
  // The first letter counts towards the length, so 2 to 21 further characters make 3 to 22: "al"
  // fails and "al1" passes.
  if (!/^[a-z][a-z0-9._-]{2,21}$/.test(username)) {
    const message = 'A username begins with a letter and has 3 to 22 lowercase letters, numbers, ".", "-" or "_".';
    throw new ApiError(400, 'model.user.is_valid.username.app_error', message);
  }
  if (findUserByName(state, username)) {
    throw new ApiError(400, 'app.user.save.username_exists.app_error', 'An account with that username already exists.');
  }
}
