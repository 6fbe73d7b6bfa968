import {QX_TABLES, TACTORA_TABLES} from '@/constants/database';
import {boolean, json, number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, hasMany, model} from '@/database/records/model';
import type {ChannelBannerInfo, ChannelType, RawChannel} from '@/types/channel';

import {recordOrNull} from './sanitisers';

const {
  CATEGORY_CHANNEL,
  CHANNEL,
  CHANNEL_BOOKMARK,
  CHANNEL_INFO,
  CHANNEL_MEMBERSHIP,
  DRAFT,
  MY_CHANNEL,
  POST,
  POSTS_IN_CHANNEL,
  TEAM,
  USER,
} = QX_TABLES.SERVER;
const {TACTORA_RUN} = TACTORA_TABLES;

const ChannelSchema = tableSchema(CHANNEL, {
  createAt: number,
  creatorId: string,
  updateAt: number,
  /** When it was archived, else 0. */
  deleteAt: number,
  displayName: string,
  isGroupConstrained: boolean,
  /** The handle, as it stands in links. */
  name: string.indexed,
  shared: boolean,
  /** Empty for direct and group conversations. */
  teamId: string.indexed,
  type: string.of<ChannelType>(),
  bannerInfo: json(recordOrNull<ChannelBannerInfo>).optional,
  abacPolicyEnforced: boolean.optional,
  autotranslation: boolean,
});

/** A channel that the client has seen. The user is a member where there is a MyChannel row too. */
export class ChannelModel extends model(ChannelSchema) {
  static associations = {
    [CHANNEL_BOOKMARK]: hasMany('channelId'),
    [CHANNEL_MEMBERSHIP]: hasMany('channelId'),
    [CATEGORY_CHANNEL]: hasMany('channelId'),
    [DRAFT]: hasMany('channelId'),
    [POSTS_IN_CHANNEL]: hasMany('channelId'),
    [POST]: hasMany('channelId'),
    [MY_CHANNEL]: hasMany('id'),
    [TEAM]: belongsTo('teamId'),
    [USER]: belongsTo('creatorId'),
    [CHANNEL_INFO]: hasMany('id'),
    [TACTORA_RUN]: hasMany('channelId'),
  };

  get members() {
    return this.related(CHANNEL_MEMBERSHIP);
  }

  get drafts() {
    return this.related(DRAFT);
  }

  get bookmarks() {
    return this.related(CHANNEL_BOOKMARK);
  }

  get posts() {
    return this.related(POST);
  }

  get postsInChannel() {
    return this.related(POSTS_IN_CHANNEL);
  }

  get tactoraRuns() {
    return this.related(TACTORA_RUN);
  }

  get team() {
    return this.related(TEAM);
  }

  get creator() {
    return this.related(USER);
  }

  get info() {
    return this.related(CHANNEL_INFO);
  }

  get membership() {
    return this.related(MY_CHANNEL);
  }

  /**
   * The channel's places in the categories. There can be several: one in each team for a conversation, and a managed
   * one beside the user's own.
   */
  get categoryChannel() {
    return this.related(CATEGORY_CHANNEL);
  }

  /** Header, purpose and counts lie in other tables, and are given as empty. */
  toApi(): RawChannel {
    return {
      id: this.id,
      create_at: this.createAt,
      update_at: this.updateAt,
      delete_at: this.deleteAt,
      team_id: this.teamId,
      type: this.type,
      display_name: this.displayName,
      name: this.name,
      creator_id: this.creatorId,
      header: '',
      purpose: '',
      last_post_at: 0,
      total_msg_count: 0,
      extra_update_at: 0,
      scheme_id: null,
      group_constrained: null,
      shared: this.shared,
      banner_info: this.bannerInfo ?? undefined,
      policy_enforced: this.abacPolicyEnforced ?? undefined,
      autotranslation: this.autotranslation,
    };
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [CHANNEL]: ChannelModel;
  }
}
