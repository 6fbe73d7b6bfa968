/*
 * Stores users and preferences. For a user, `shouldUpdateUserRecord` decides whether a stored row
 * is touched and `transformUserRecord` what is written to it. The two have to agree: a new status
 * or newer terms pass the first without a newer profile, so the second writes them before it may
 * return early. Preferences are cut down to the kept categories and then matched by key with the
 * stored ones.
 */
import {QX_TABLES} from '@/constants/database';
import {CATEGORIES_TO_KEEP} from '@/constants/preference';
import type {PreferenceModel} from '@/database/models/preference';
import type {UserModel} from '@/database/models/user';
import type {Editable} from '@/database/records/model';
import type {RawPreference} from '@/types/preference';
import type {RawUser, UserProps} from '@/types/user';
import {ensureString} from '@/utils/type_tests';
import {isGuest} from '@/utils/user';

import type {HandlerArgs} from './base';
import {composed, received, setGiven} from './input';
import {buildPreferenceKey} from './keys';
import {type KeyedRecordRules, prepareKeyedRecords} from './pipeline';
import {ServerDataOperatorBase} from './server_base';

const {PREFERENCE, USER} = QX_TABLES.SERVER;

const KEPT_CATEGORIES = new Set<string>(Object.values(CATEGORIES_TO_KEEP));

const PREFERENCES: KeyedRecordRules<typeof PREFERENCE, RawPreference> = {
  tableName: PREFERENCE,
  buildKey: buildPreferenceKey,
  transformer: transformPreferenceRecord,
  skipUnchanged: true,
};

export class UserHandler extends ServerDataOperatorBase {
  handleUsers({users, prepareRecordsOnly}: HandlerArgs<'users', RawUser>) {
    return this.handleRecords('handleUsers', {users}, prepareRecordsOnly, {
      tableName: USER,
      transformer: transformUserRecord,
      shouldUpdate: shouldUpdateUserRecord,
    });
  }

  /** With `sync` the list is all that the user has, and the rest is deleted. An empty list deletes nothing. */
  async handlePreferences({
    preferences,
    sync = false,
    prepareRecordsOnly,
  }: HandlerArgs<'preferences', RawPreference> & {sync?: boolean}) {
    const raws = received('handlePreferences', {preferences});
    // The list is tested before it is filtered. One that holds only categories outside the kept
    // ones goes on, and with `sync` the stored rows then count as the rest.
    if (raws.length === 0) {
      return [];
    }
    // The whole table is read, since `sync` also has to find the rows that the list does not
    // mention.
    const stored = await this.database.table(PREFERENCE).fetch();
    const models = prepareKeyedRecords(this.database, PREFERENCES, filterPreferences(raws), stored, sync);
    return this.finish('handlePreferences', prepareRecordsOnly, models);
  }
}

/** Keeps the preferences that this client has a use for. */
function filterPreferences<Preference extends {category: string}>(preferences: readonly Preference[]) {
  return preferences.filter(({category}) => KEPT_CATEGORIES.has(category));
}

/**
 * Three separate reasons to update. With `update_at` 700 on both sides, a status that changes from
 * away to online is enough, while a record without a status gives no reason by itself.
 */
function shouldUpdateUserRecord(stored: UserModel, user: RawUser): boolean {
  const hasNewStatus = Boolean(user.status) && user.status !== stored.status;
  return user.update_at > stored.updateAt || hasNewStatus || hasNewerTerms(stored, user);
}

/**
 * Whether the user has accepted the terms since the row was stored. Perhaps on another device, and that does not change
 * the time of the profile's last update.
 */
function hasNewerTerms(stored: Pick<UserModel, 'termsOfServiceCreateAt'>, user: RawUser): boolean {
  // A record without the time counts as 0, which is not above a stored time of 0 or more, so it
  // cannot undo an acceptance.
  return (user.terms_of_service_create_at ?? 0) > stored.termsOfServiceCreateAt;
}

function transformUserRecord(row: Editable<UserModel>, user: RawUser) {
  // A missing or empty status becomes null and leaves the stored one as it is.
  setGiven(row, {status: user.status || null});
  // The id and the time are written together, so the row does not pair one version of the terms
  // with the time of another.
  if (hasNewerTerms(row, user)) {
    row.termsOfServiceId = user.terms_of_service_id ?? '';
    row.termsOfServiceCreateAt = user.terms_of_service_create_at ?? 0;
  }
  // A row whose time is still 0 is new and gets filled whatever the record's time is. With 900
  // stored, a record of 900 or 800 stops here, and one of 901 goes on to replace the profile.
  if (row.updateAt > 0 && user.update_at <= row.updateAt) {
    // The record may be older than what an event has told.
    return;
  }
  row.authService = user.auth_service;
  row.deleteAt = user.delete_at;
  row.updateAt = user.update_at;
  row.email = user.email;
  row.firstName = composed(user.first_name);
  row.lastName = composed(user.last_name);
  // Derived from the same roles that are stored below; whoever changes one has to keep the other
  // in step.
  row.isGuest = isGuest(ensureString(user.roles));
  row.lastPictureUpdate = user.last_picture_update ?? 0;
  row.locale = user.locale;
  row.nickname = composed(user.nickname);
  row.position = user.position ?? '';
  row.roles = user.roles;
  row.username = user.username;
  row.notifyProps = user.notify_props ?? null;
  row.timezone = user.timezone ?? null;
  row.isBot = Boolean(user.is_bot);
  row.remoteId = user.remote_id ?? null;
  row.props = propsWithBotDetails(user);
}

/**
 * The bot's details are stored inside `props`. They are spread last and so win over equal keys
 * there. A description without an icon time adds just the description, and with neither of them
 * `props` is passed through, or null if it is missing.
 */
function propsWithBotDetails({props, bot_description, bot_last_icon_update}: RawUser): UserProps | null {
  if (!bot_description && !bot_last_icon_update) {
    return props ?? null;
  }
  return {
    ...props,
    ...(bot_description ? {bot_description} : {}),
    ...(bot_last_icon_update ? {bot_last_icon_update} : {}),
  };
}

function transformPreferenceRecord(row: Editable<PreferenceModel>, preference: RawPreference) {
  row.userId = preference.user_id;
  row.category = preference.category;
  row.name = preference.name;
  row.value = preference.value;
}
