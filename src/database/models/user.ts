import {QX_TABLES, TACTORA_TABLES} from '@/constants/database';
import {boolean, json, number, string, tableSchema} from '@/database/records/columns';
import {hasMany, model, type Editable} from '@/database/records/model';
import type {RawUser, UserNotifyProps, UserProps, UserTimezone} from '@/types/user';

import {recordOrNull, textsOrNull} from './sanitisers';

const {
  CHANNEL,
  CHANNEL_BOOKMARK,
  CHANNEL_MEMBERSHIP,
  CUSTOM_PROFILE_ATTRIBUTE,
  POST,
  PREFERENCE,
  REACTION,
  TEAM_MEMBERSHIP,
  THREAD_PARTICIPANT,
  USER,
} = QX_TABLES.SERVER;

const UserSchema = tableSchema(USER, {
  authService: string,
  /** When the account was deactivated, else 0. */
  deleteAt: number,
  email: string,
  firstName: string,
  isBot: boolean,
  isGuest: boolean,
  lastName: string,
  lastPictureUpdate: number,
  locale: string,
  nickname: string,
  notifyProps: json(textsOrNull<UserNotifyProps>),
  position: string,
  props: json(recordOrNull<UserProps>),
  /** The connected workspace that a shared user comes from. */
  remoteId: string.optional,
  /** Role names, separated by spaces. */
  roles: string,
  status: string,
  timezone: json(textsOrNull<UserTimezone>),
  updateAt: number,
  username: string.indexed,
  termsOfServiceId: string,
  termsOfServiceCreateAt: number,
});

/** Somebody whom the client knows, the signed-in user included. */
export class UserModel extends model(UserSchema) {
  static associations = {
    [CHANNEL]: hasMany('creatorId'),
    [CHANNEL_BOOKMARK]: hasMany('ownerId'),
    [CHANNEL_MEMBERSHIP]: hasMany('userId'),
    [CUSTOM_PROFILE_ATTRIBUTE]: hasMany('userId'),
    [POST]: hasMany('userId'),
    [PREFERENCE]: hasMany('userId'),
    [REACTION]: hasMany('userId'),
    [TACTORA_TABLES.TACTORA_CHECKLIST_ITEM]: hasMany('assigneeId'),
    [TEAM_MEMBERSHIP]: hasMany('userId'),
    [THREAD_PARTICIPANT]: hasMany('userId'),
  };

  get channelsCreated() {
    return this.related(CHANNEL);
  }

  get channels() {
    return this.related(CHANNEL_MEMBERSHIP);
  }

  get posts() {
    return this.related(POST);
  }

  get preferences() {
    return this.related(PREFERENCE);
  }

  get reactions() {
    return this.related(REACTION);
  }

  get teams() {
    return this.related(TEAM_MEMBERSHIP);
  }

  get threadParticipations() {
    return this.related(THREAD_PARTICIPANT);
  }

  get customProfileAttributes() {
    return this.related(CUSTOM_PROFILE_ATTRIBUTE);
  }

  /** The words that mention this user. A new list at each reading. */
  get mentionKeys(): MentionKey[] {
    const {notifyProps, firstName, username} = this;
    if (!notifyProps) {
      return [];
    }
    const keys: MentionKey[] = splitAtCommas(notifyProps.mention_keys).filter(Boolean).map(toKey);
    if (notifyProps.first_name === 'true' && firstName) {
      keys.push({key: firstName, caseSensitive: true});
    }
    if (notifyProps.channel === 'true') {
      keys.push(...CHANNEL_WIDE_MENTIONS.map(toKey));
    }
    const ownName = `@${username}`;
    return keys.some(({key}) => key === ownName) ? keys : [...keys, toKey(ownName)];
  }

  /** The words that mean this user alone. */
  get userMentionKeys(): MentionKey[] {
    return this.mentionKeys.filter(({key}) => !CHANNEL_WIDE_MENTIONS.includes(key));
  }

  /** The words that are highlighted without a notification. */
  get highlightKeys(): MentionKey[] {
    return splitAtCommas(this.notifyProps?.highlight_keys)
      .map((word) => word.trim())
      .filter(Boolean)
      .map(toKey);
  }

  prepareStatus(status: string): UserModel {
    return this.prepareUpdate((row: Editable<UserModel>) => {
      row.status = status;
    });
  }

  toAPI(): RawUser {
    return {
      id: this.id,
      create_at: 0,
      update_at: this.updateAt,
      delete_at: this.deleteAt,
      username: this.username,
      auth_service: this.authService,
      email: this.email,
      nickname: this.nickname,
      first_name: this.firstName,
      last_name: this.lastName,
      position: this.position,
      roles: this.roles,
      locale: this.locale,
      notify_props: this.notifyProps ?? {},
      props: this.props ?? {},
      terms_of_service_id: this.termsOfServiceId,
      terms_of_service_create_at: this.termsOfServiceCreateAt,
      is_bot: this.isBot,
      last_picture_update: this.lastPictureUpdate,
      status: this.status,
      ...(this.timezone && {timezone: this.timezone}),
      ...(this.remoteId && {remote_id: this.remoteId}),
    };
  }
}

type MentionKey = {key: string; caseSensitive?: boolean};

const CHANNEL_WIDE_MENTIONS = ['@channel', '@all', '@here'];

function splitAtCommas(text: string | undefined): string[] {
  return text ? text.split(',') : [];
}

function toKey(key: string): MentionKey {
  return {key};
}

declare module '@/database/records/tables' {
  interface Tables {
    [USER]: UserModel;
  }
}
