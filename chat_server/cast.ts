import {AGENTS_PLUGIN_ID} from '@/constants/plugins';
import type {RawChannel} from '@/types/channel';
import type {ClientConfig} from '@/types/config';
import type {FileInfo} from '@/types/file';
import type {RawGroup} from '@/types/group';
import type {RawPost} from '@/types/post';
import type {RawTeam} from '@/types/team';
import type {RawUser} from '@/types/user';

import {found} from './http/errors';
import {describeRequest} from './http/request';
import {dispatch} from './http/router';
import {drawStar} from './pictures/drawings';
import {ROUTES} from './rest/routes';
import {isConversation, isTeamMember} from './state/access';
import {openDirectChannel, openGroupChannel, saveChannel} from './state/channel';
import {createEmoji} from './state/custom_emoji';
import {type Audience, type EventData, type EventName, publish} from './state/events';
import {saveFile} from './state/file';
import {createGroup} from './state/group';
import {addToChannel, removeFromChannel, saveMember} from './state/member';
import {announceTyping, createPost, deletePost, updatePost} from './state/post';
import {addReaction, removeReaction} from './state/reaction';
import {createSession, sessionsOf} from './state/session';
import type {ChatState} from './state/state';
import {createTeam, saveTeamMember} from './state/team';
import {viewChannel} from './state/unread';
import {createUser, findUserByName, type NewUser} from './state/user';

export type Cast = ReturnType<typeof createCast>;

/**
 * Lets tests and seeds fill the state and act in it with short calls. Users are named by id or username. Adding a
 * record whose id exists changes that record.
 */
export function createCast(state: ChatState) {
  const user = (name: string) => found(state.users.get(name) ?? findUserByName(state, name), 'user');
  const usersOr = (names: string[] | undefined, others: RawUser[]) => names?.map(user) ?? others;
  const firstUser = () => found(state.users.all().at(0), 'user');
  const firstTeam = () => found(state.teams.all().at(0), 'team');

  return {
    user,

    /** Adds an agent, which answers whoever writes to it directly or mentions it. */
    addAgent({keepsConversations = true, ...fields}: NewUser & {keepsConversations?: boolean} = {}): RawUser {
      const agent = this.addUser({username: 'ai-bot', first_name: 'Assistant', ...fields, is_bot: true});
      state.agents.save({id: agent.id, keepsConversations});
      state.pluginManifests.save({id: AGENTS_PLUGIN_ID, version: '1.4.0'});
      return agent;
    },

    /** Puts the user into the named teams, or else into the first one. */
    addUser({teamIds, ...fields}: NewUser & {teamIds?: string[]} = {}): RawUser {
      const added = createUser(state, fields);
      const teams = teamIds ? state.teams.pick(teamIds) : state.teams.all().slice(0, 1);
      teams.forEach((team) => saveTeamMember(state, team, added));
      return added;
    },

    /** The team gets its default channel, and everybody as a member unless `members` are named. */
    addTeam({
      members,
      admins = [],
      ...fields
    }: Partial<RawTeam> & {members?: string[]; admins?: string[]} = {}): RawTeam {
      const team = createTeam(state, fields);
      usersOr(members, state.users.all()).forEach((member) => saveTeamMember(state, team, member));
      admins.forEach((name) => saveTeamMember(state, team, user(name), {isAdmin: true}));
      return team;
    },

    /** Unless said otherwise, the channel is in the first team and has all of its members. */
    addChannel({
      members,
      admins = [],
      ...fields
    }: Partial<RawChannel> & {members?: string[]; admins?: string[]} = {}): RawChannel {
      const channel = saveChannel(state, fields);
      channel.team_id = isConversation(channel) ? '' : channel.team_id || firstTeam().id;
      const wholeTeam = state.users
        .all()
        .filter(({id}) => !channel.team_id || isTeamMember(state, channel.team_id, id));
      usersOr(members, wholeTeam).forEach((member) => saveMember(state, channel, member));
      admins.forEach((name) => saveMember(state, channel, user(name), {isAdmin: true}));
      return channel;
    },

    /** A direct conversation of two, or a group conversation of more. */
    addConversation(...names: string[]): RawChannel {
      const users = names.map(user);
      return users.length > 2
        ? openGroupChannel(state, users)
        : openDirectChannel(state, users[0], users[1] ?? users[0]);
    },

    /** The first user is the author unless another is named. Connected clients are told. */
    addPost(fields: Partial<RawPost> & Pick<RawPost, 'channel_id'>): RawPost {
      const known = state.posts.get(fields.id ?? '');
      return known ? Object.assign(known, fields) : createPost(state, {user_id: firstUser().id, ...fields});
    },

    addFile: (name: string, content: Buffer | string, fields: Partial<FileInfo> = {}) =>
      saveFile(state, Buffer.from(content), {name, user_id: firstUser().id, ...fields}),

    addEmoji: (name: string) => createEmoji(state, name, drawStar()),

    addGroup: ({members = [], ...fields}: Partial<RawGroup> & {name: string; members?: string[]}) =>
      createGroup(
        state,
        fields,
        members.map((name) => user(name).id),
      ),

    /** The token of a new session, as if the user had signed in. */
    tokenFor: (name: string) => createSession(state, user(name).id).token,

    /** From now on each of the user's requests is answered with 401. */
    endSessions(name: string): void {
      sessionsOf(state, user(name).id).forEach(({token}) => state.sessions.delete(token));
    },

    /** Changes settings and tells connected clients. */
    configure(settings: ClientConfig): void {
      publish(state, 'config_changed', {config: Object.assign(state.config, settings)});
    },

    /** Sends any event; without an audience, to everybody. */
    emit: (name: EventName, data: EventData, audience?: Audience) => publish(state, name, data, audience),

    /** Acts as this user on another device, with all the events that follow. */
    as: (name: string) => actAs(state, user(name)),
  };
}

function actAs(state: ChatState, user: RawUser) {
  const {posts, channels} = state;
  const post = (channelId: string, message: string, fields: Partial<RawPost> = {}) =>
    createPost(state, {channel_id: channelId, user_id: user.id, message, ...fields});

  return {
    post,
    reply: (rootId: string, message: string) => post(posts.require(rootId).channel_id, message, {root_id: rootId}),
    edit: (postId: string, message: string) => updatePost(state, posts.require(postId), {message}),
    delete: (postId: string) => deletePost(state, posts.require(postId)),
    react: (postId: string, emojiName: string) => addReaction(state, posts.require(postId), user.id, emojiName),
    unreact: (postId: string, emojiName: string) => removeReaction(state, posts.require(postId), user.id, emojiName),
    type: (channelId: string, rootId?: string) => announceTyping(state, user.id, channelId, rootId),
    join: (channelId: string) => addToChannel(state, channels.require(channelId), user),
    leave: (channelId: string) => removeFromChannel(state, channels.require(channelId), user),
    view: (channelId: string) => viewChannel(state, channels.require(channelId), user.id),

    /**
     * Sends any other request: `request('PUT', '/api/v4/users/me/patch', {nickname: 'Al'})`. Throws when it is refused.
     */
    request(method: string, url: string, body?: unknown): unknown {
      const {token} = createSession(state, user.id);
      const message = {method, url, headers: {authorization: `Bearer ${token}`}};
      try {
        return dispatch(ROUTES, state, describeRequest(message, Buffer.from(JSON.stringify(body) ?? ''))).body;
      } finally {
        state.sessions.delete(token);
      }
    },
  };
}
