import type {HttpClient} from '@/platform/http';
import {mix} from '@/utils/mix';

import {ClientAgents} from './agent';
import {ClientApps} from './app';
import {ClientBase} from './base';
import {ClientChannelBookmarks} from './bookmark';
import {ClientCalls} from './call';
import {ClientCategories} from './category';
import {ClientChannels} from './channel';
import {ClientChannelMembers} from './channel_member';
import {ClientEmojis} from './custom_emoji';
import {ClientCustomAttributes} from './custom_profile';
import {ClientFiles} from './file';
import {ClientGeneral} from './general';
import {ClientGroups} from './group';
import {ClientIntegrations} from './integration';
import {ClientNPS} from './nps';
import {ClientPlugins} from './plugin';
import {ClientPosts} from './post';
import {ClientPreferences} from './preference';
import {ClientProperties} from './property';
import {ClientScheduledPost} from './scheduled_post';
import {ClientSessions} from './session';
import {ClientSharedChannels} from './shared_channel';
import {ClientStatuses} from './status';
import {ClientTactoras} from './tactora';
import {ClientTeams} from './team';
import {ClientTos} from './terms_of_service';
import {ClientThreads} from './thread';
import {ClientUsers} from './user';
import {ClientVesk} from './vesk';

const AREAS = [
  ClientAgents,
  ClientApps,
  ClientCalls,
  ClientCategories,
  ClientChannelBookmarks,
  ClientChannelMembers,
  ClientChannels,
  ClientCustomAttributes,
  ClientEmojis,
  ClientFiles,
  ClientGeneral,
  ClientGroups,
  ClientIntegrations,
  ClientNPS,
  ClientPlugins,
  ClientPosts,
  ClientPreferences,
  ClientProperties,
  ClientScheduledPost,
  ClientSessions,
  ClientSharedChannels,
  ClientStatuses,
  ClientTactoras,
  ClientTeams,
  ClientThreads,
  ClientTos,
  ClientUsers,
  ClientVesk,
];

/**
 * The REST client of one server, with one operation for each request. Only the network manager makes one. Unlike other
 * code, operations stay without a caller: they write down what a server can do, each tried by a test.
 */
export class Client extends mix(ClientBase, AREAS) {
  constructor(apiClient: HttpClient, token = '', csrfToken = '', preauthSecret = '') {
    super(apiClient);
    if (token || preauthSecret) {
      this.setCredentialHeaders(token, preauthSecret);
    }
    this.setCSRFToken(csrfToken);
  }
}
