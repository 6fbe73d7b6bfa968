import {APPS_PLUGIN_ID, CALLS_PLUGIN_ID} from '@/constants/plugins';

import {pathSegment} from './path_segment';
import {ClientTracking} from './tracking';

/** The paths that the areas share, all relative to the server's URL. */
export class ClientRoutes extends ClientTracking {
  getWebSocketUrl() {
    return `${this.urlVersion}/websocket`;
  }

  getUsersRoute() {
    return `${this.urlVersion}/users`;
  }

  getUserRoute(userId: string) {
    return `${this.getUsersRoute()}/${pathSegment(userId)}`;
  }

  getTeamsRoute() {
    return `${this.urlVersion}/teams`;
  }

  getTeamRoute(teamId: string) {
    return `${this.getTeamsRoute()}/${pathSegment(teamId)}`;
  }

  getTeamNameRoute(teamName: string) {
    return `${this.getTeamsRoute()}/name/${pathSegment(teamName)}`;
  }

  getTeamMembersRoute(teamId: string) {
    return `${this.getTeamRoute(teamId)}/members`;
  }

  getTeamMemberRoute(teamId: string, userId: string) {
    return `${this.getTeamMembersRoute(teamId)}/${pathSegment(userId)}`;
  }

  getCategoriesRoute(userId: string, teamId: string) {
    return `${this.getUserRoute(userId)}/teams/${pathSegment(teamId)}/channels/categories`;
  }

  getCategoriesOrderRoute(userId: string, teamId: string) {
    return `${this.getCategoriesRoute(userId, teamId)}/order`;
  }

  getCategoryRoute(userId: string, teamId: string, categoryId: string) {
    return `${this.getCategoriesRoute(userId, teamId)}/${pathSegment(categoryId)}`;
  }

  getChannelsRoute() {
    return `${this.urlVersion}/channels`;
  }

  getChannelRoute(channelId: string) {
    return `${this.getChannelsRoute()}/${pathSegment(channelId)}`;
  }

  getChannelBookmarksRoute(channelId: string) {
    return `${this.getChannelRoute(channelId)}/bookmarks`;
  }

  getChannelBookmarkRoute(channelId: string, bookmarkId: string) {
    return `${this.getChannelBookmarksRoute(channelId)}/${pathSegment(bookmarkId)}`;
  }

  getSharedChannelsRoute() {
    return `${this.urlVersion}/sharedchannels`;
  }

  getRemoteClustersRoute() {
    return `${this.urlVersion}/remotecluster`;
  }

  getChannelRemotesRoute(channelId: string) {
    return `${this.getSharedChannelsRoute()}/${pathSegment(channelId)}/remotes`;
  }

  getRemoteClusterChannelRoute(remoteId: string, channelId: string) {
    return `${this.getRemoteClustersRoute()}/${pathSegment(remoteId)}/channels/${pathSegment(channelId)}`;
  }

  getChannelMembersRoute(channelId: string) {
    return `${this.getChannelRoute(channelId)}/members`;
  }

  getChannelMemberRoute(channelId: string, userId: string) {
    return `${this.getChannelMembersRoute(channelId)}/${pathSegment(userId)}`;
  }

  getPostsRoute() {
    return `${this.urlVersion}/posts`;
  }

  getPostRoute(postId: string) {
    return `${this.getPostsRoute()}/${pathSegment(postId)}`;
  }

  getReactionsRoute() {
    return `${this.urlVersion}/reactions`;
  }

  getCommandsRoute() {
    return `${this.urlVersion}/commands`;
  }

  getFilesRoute() {
    return `${this.urlVersion}/files`;
  }

  getFileRoute(fileId: string) {
    return `${this.getFilesRoute()}/${pathSegment(fileId)}`;
  }

  getPreferencesRoute(userId: string) {
    return `${this.getUserRoute(userId)}/preferences`;
  }

  getEmojisRoute() {
    return `${this.urlVersion}/emoji`;
  }

  getEmojiRoute(emojiId: string) {
    return `${this.getEmojisRoute()}/${pathSegment(emojiId)}`;
  }

  getGlobalDataRetentionRoute() {
    return `${this.urlVersion}/data_retention`;
  }

  getGranularDataRetentionRoute(userId: string) {
    return `${this.getUserRoute(userId)}/data_retention`;
  }

  getRolesRoute() {
    return `${this.urlVersion}/roles`;
  }

  getTimezonesRoute() {
    return `${this.urlVersion}/system/timezones`;
  }

  getRedirectLocationRoute() {
    return `${this.urlVersion}/redirect_location`;
  }

  getTeamAndDirectChannelScheduledPostsRoute() {
    return `${this.getPostsRoute()}/scheduled`;
  }

  getThreadsRoute(userId: string, teamId: string) {
    return `${this.getUserRoute(userId)}/teams/${pathSegment(teamId)}/threads`;
  }

  getThreadRoute(userId: string, teamId: string, threadId: string) {
    return `${this.getThreadsRoute(userId, teamId)}/${pathSegment(threadId)}`;
  }

  getPluginsRoute() {
    return `${this.urlVersion}/plugins`;
  }

  getPluginRoute(pluginId: string) {
    return `/plugins/${pathSegment(pluginId)}`;
  }

  getAppsProxyRoute() {
    return this.getPluginRoute(APPS_PLUGIN_ID);
  }

  getCallsRoute() {
    return this.getPluginRoute(CALLS_PLUGIN_ID);
  }

  getPerformanceRoute() {
    return `${this.urlVersion}/client_perf`;
  }

  getCustomProfileAttributesRoute() {
    return `${this.urlVersion}/custom_profile_attributes`;
  }

  getScheduledPostRoute() {
    return `${this.getPostsRoute()}/schedule`;
  }

  getUserCustomProfileAttributesRoute(userId: string) {
    return `${this.getUserRoute(userId)}/custom_profile_attributes`;
  }
}
