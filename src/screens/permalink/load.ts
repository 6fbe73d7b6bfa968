import {getPosts} from '@/actions/local/post';
import {fetchChannelById} from '@/actions/remote/channel';
import {joinChannel} from '@/actions/remote/channel_join';
import {fetchPostById, fetchPostInfo, fetchPostsAround, fetchPostThread} from '@/actions/remote/post';
import {fetchTeamByName} from '@/actions/remote/team';
import {addCurrentUserToTeam, joinLinkedTeam} from '@/actions/remote/team_member';
import {removeCurrentUserFromTeam} from '@/actions/remote/team_switch';
import {General} from '@/constants/general';
import type {PostModel} from '@/database/models/post';
import {getChannelById, getMyChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getConfigValue} from '@/database/queries/config';
import {getPostById} from '@/database/queries/post';
import {getIdsAround} from '@/database/queries/shown_posts';
import {getCurrentTeamId} from '@/database/queries/system';
import {getMyTeamById, getTeamByName} from '@/database/queries/team';
import type {Database} from '@/database/records/database';
import type {PostInfo} from '@/types/post';
import type {RawTeam} from '@/types/team';
import {isPassingFailure} from '@/utils/errors';
import {isMinimumServerVersion} from '@/utils/server_version';

type Server = {serverUrl: string; database: Database};
type PostPlace = Pick<PostModel, 'channelId' | 'rootId'>;

/** What the user must join to see a post. */
export type JoinPrompt = {
  channelId: string;
  channelName: string;
  teamId: string;
  teamName?: string;
  /** Whether the channel is private, or the team that is to be joined with it. */
  isPrivate: boolean;
  needsTeamJoin?: boolean;
  /** The team was joined only to look for the post, and is left again if the user declines. */
  joinedTeam?: boolean;
};

export type Outcome = {posts: PostModel[]} | {prompt: JoinPrompt} | {notFound: true} | {unanswered: true};

const POSTS_ON_EACH_SIDE = 5;
const INVITE_ONLY_TEAM = 'I';
const NOT_FOUND = {notFound: true} as const;
const UNANSWERED = {unanswered: true} as const;

/** Finds a linked post and its neighbours, or what the user must join to see them. */
export async function loadPermalink(server: Server, postId: string, teamName = ''): Promise<Outcome> {
  const stored = await getPostById(server.database, postId);
  const isAtHand = stored && (await getMyChannel(server.database, stored.channelId));
  const found = isAtHand ? {place: stored} : await locate(server, postId, teamName);
  return 'place' in found ? loadNeighbours(server, postId, found.place) : found;
}

/** The post and its neighbours as far as they are stored, for when the server does not answer. */
export async function loadStored({serverUrl, database}: Server, postId: string): Promise<PostModel[] | undefined> {
  const post = await getPostById(database, postId);
  const ids = post && (await getIdsAround(database, post, await getIsCRTEnabled(database)));
  return ids && getPosts(serverUrl, around(ids, ids.indexOf(postId)), 'desc');
}

/** Joins the team and the channel. If one step fails, the other is undone, and the result names the failed one. */
export async function acceptPrompt(serverUrl: string, {teamId, channelId, needsTeamJoin}: JoinPrompt) {
  if (needsTeamJoin && 'error' in (await addCurrentUserToTeam(serverUrl, teamId))) {
    return 'team';
  }
  if ('error' in (await joinChannel(serverUrl, teamId, channelId))) {
    if (needsTeamJoin) {
      await removeCurrentUserFromTeam(serverUrl, teamId);
    }
    return 'channel';
  }
  return undefined;
}

export async function declinePrompt(serverUrl: string, {joinedTeam, teamId}: JoinPrompt): Promise<void> {
  if (joinedTeam) {
    await removeCurrentUserFromTeam(serverUrl, teamId);
  }
}

async function loadNeighbours(
  {serverUrl, database}: Server,
  postId: string,
  {channelId, rootId}: PostPlace,
): Promise<Outcome> {
  const isCRTEnabled = await getIsCRTEnabled(database);
  const isThread = isCRTEnabled && rootId !== '';
  const fetched = await (isThread
    ? fetchPostThread(serverUrl, rootId, {fetchAll: true})
    : fetchPostsAround(serverUrl, channelId, postId, POSTS_ON_EACH_SIDE, isCRTEnabled));
  if ('error' in fetched) {
    if (isPassingFailure(fetched.error)) {
      return UNANSWERED;
    }
    // A reply can outlast the first message of its thread. Then it shows among the channel's messages.
    return isThread ? loadNeighbours({serverUrl, database}, postId, {channelId, rootId: ''}) : NOT_FOUND;
  }
  const ids = fetched.posts.map(({id}) => id);
  const posts = await getPosts(serverUrl, ids, 'desc');
  const index = posts.findIndex(({id}) => id === postId);
  return {posts: isThread ? around(posts, index) : posts};
}

function around<T>(list: T[], index: number): T[] {
  const middle = index < 0 ? POSTS_ON_EACH_SIDE : index;
  return list.slice(Math.max(0, middle - POSTS_ON_EACH_SIDE), middle + POSTS_ON_EACH_SIDE + 1);
}

async function locate(server: Server, postId: string, teamName: string): Promise<Outcome | {place: PostPlace}> {
  const {serverUrl, database} = server;
  const currentTeamId = await getCurrentTeamId(database);
  const answer = await askAboutPost(server, postId);
  if ('error' in answer && isPassingFailure(answer.error)) {
    return UNANSWERED;
  }
  const info = 'error' in answer ? undefined : answer.postInfo;
  if (info && !info.has_joined_channel) {
    return {prompt: promptFrom(info, currentTeamId)};
  }

  // Without `info`, only members of its team can fetch the post. So the user joins the team that the link names.
  let joined = await joinTeamOfLink(server, teamName);
  const found = await findPost(server, postId);
  if (joined && (!found || (found.channel.teamId && found.channel.teamId !== joined.id))) {
    await removeCurrentUserFromTeam(serverUrl, joined.id);
    joined = undefined;
  }
  if (!found) {
    return NOT_FOUND;
  }
  const {place, channel, isMember} = found;
  if (isMember && !joined) {
    return {place};
  }
  return {
    prompt: {
      channelId: place.channelId,
      channelName: channel.displayName,
      teamId: joined?.id ?? (channel.teamId || currentTeamId),
      teamName: joined?.display_name,
      isPrivate: (!isMember && channel.type === General.PRIVATE_CHANNEL) || joined?.allow_open_invite === false,
      joinedTeam: Boolean(joined),
    },
  };
}

async function askAboutPost({serverUrl, database}: Server, postId: string) {
  const canTell = isMinimumServerVersion(await getConfigValue(database, 'Version'), 7);
  return canTell ? fetchPostInfo(serverUrl, postId) : {postInfo: undefined};
}

function promptFrom(info: PostInfo, currentTeamId: string): JoinPrompt {
  const needsTeamJoin = !info.has_joined_team && info.team_id !== '';
  return {
    channelId: info.channel_id,
    channelName: info.channel_display_name,
    teamId: info.team_id || currentTeamId,
    teamName: info.team_display_name,
    isPrivate: info.channel_type === General.PRIVATE_CHANNEL || (needsTeamJoin && info.team_type === INVITE_ONLY_TEAM),
    needsTeamJoin,
  };
}

/** Gives the team only if the user was not a member before. */
async function joinTeamOfLink({serverUrl, database}: Server, name: string): Promise<RawTeam | undefined> {
  const stored = await getTeamByName(database, name);
  if (!name || (stored && (await getMyTeamById(database, stored.id)))) {
    return undefined;
  }
  const fetched = await fetchTeamByName(serverUrl, name);
  if ('error' in fetched) {
    return undefined;
  }
  const joined = await joinLinkedTeam(serverUrl, fetched.team.id);
  return 'error' in joined || !joined.isNewcomer ? undefined : fetched.team;
}

async function findPost({serverUrl, database}: Server, postId: string) {
  const answer = await fetchPostById(serverUrl, postId, {fetchOnly: true});
  if ('error' in answer) {
    return undefined;
  }
  const place = {channelId: answer.post.channel_id, rootId: answer.post.root_id};
  const stored = await getChannelById(database, place.channelId);
  if (stored && (await getMyChannel(database, stored.id))) {
    return {place, channel: stored, isMember: true};
  }
  const fetched = await fetchChannelById(serverUrl, place.channelId);
  if ('error' in fetched) {
    return undefined;
  }
  const {team_id: teamId, display_name: displayName, type} = fetched.channel;
  return {place, channel: {teamId, displayName, type}, isMember: false};
}
