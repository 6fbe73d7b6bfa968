import type {ActionResult} from '@/actions/frame';
import {updateLocalUser} from '@/actions/local/user';
import {setDefaultProfileImage, updateMe, uploadUserProfileImage} from '@/actions/remote/current_user';
import {updateCustomProfileAttributes} from '@/actions/remote/custom_profile';
import {convertToAttributesMap} from '@/utils/custom_profile';

import type {ProfileField} from './fields';

/** What the user has entered, by the field's key. Every other field follows what is stored. */
export type Edits = ReadonlyMap<string, string>;

/** Without a path the picture is removed. */
export type PictureChange = {localPath?: string};

export type SaveFailure = {part: 'picture' | 'fields'; error: unknown};

type Changes = {fields: ProfileField[]; edits: Edits; picture?: PictureChange};

const SERVER_NAMES = new Map([
  ['firstName', 'first_name'],
  ['lastName', 'last_name'],
]);

/** The picture, then the standard fields, then the server's own ones. The first failure ends it. */
export async function saveProfile(
  serverUrl: string,
  userId: string,
  {fields, edits, picture}: Changes,
): Promise<SaveFailure | undefined> {
  const pictureResult = picture && (await savePicture(serverUrl, userId, picture));
  if (pictureResult && 'error' in pictureResult) {
    return {part: 'picture', error: pictureResult.error};
  }
  const result = await saveFields(serverUrl, userId, changedFields(fields, edits));
  return 'error' in result ? {part: 'fields', error: result.error} : undefined;
}

/** The fields that differ from what is stored, with their new values. */
export function changedFields(fields: ProfileField[], edits: Edits): ProfileField[] {
  return fields.flatMap((field) => {
    const value = field.attribute ? edits.get(field.key) : edits.get(field.key)?.trim();
    return value === undefined || value === field.value || field.isDisabled ? [] : [{...field, value}];
  });
}

async function savePicture(serverUrl: string, userId: string, {localPath}: PictureChange): Promise<ActionResult> {
  if (!localPath) {
    return setDefaultProfileImage(serverUrl, userId);
  }
  const now = Date.now();
  const result = await uploadUserProfileImage(serverUrl, localPath);
  return 'error' in result ? result : updateLocalUser(serverUrl, {last_picture_update: now});
}

async function saveFields(serverUrl: string, userId: string, changed: ProfileField[]): Promise<ActionResult> {
  const patch = changed
    .filter(({attribute}) => !attribute)
    .map(({key, value}) => [SERVER_NAMES.get(key) ?? key, value]);
  const attributes = changed.flatMap(({attribute, value}) => (attribute ? [{...attribute, value}] : []));
  const result = patch.length > 0 ? await updateMe(serverUrl, Object.fromEntries(patch)) : {};
  if ('error' in result || attributes.length === 0) {
    return result;
  }
  return updateCustomProfileAttributes(serverUrl, userId, convertToAttributesMap(attributes));
}
