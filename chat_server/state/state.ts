import {CALLS_PLUGIN_ID} from '@/constants/plugins';
import type {RawChannelBookmark} from '@/types/bookmark';
import type {RawCategory} from '@/types/category';
import type {RawChannel, RawChannelMembership, RemoteCluster} from '@/types/channel';
import type {RawCustomEmoji} from '@/types/custom_emoji';
import type {RawCustomProfileField} from '@/types/custom_profile';
import type {FileInfo} from '@/types/file';
import type {RawGroup} from '@/types/group';
import type {PostAcknowledgement, RawPost} from '@/types/post';
import type {RawPreference} from '@/types/preference';
import type {RawPropertyField, RawPropertyValue} from '@/types/property';
import type {RawReaction} from '@/types/reaction';
import type {RawScheduledPost} from '@/types/scheduled_post';
import type {RawSession} from '@/types/session';
import type {RawTeam, RawTeamMembership} from '@/types/team';
import type {RawUser, RawUserStatus} from '@/types/user';

import type {Agent, Answer} from './agent';
import {type Call, callsVersion, defaultCallsConfig} from './call';
import {Clock} from './clock';
import {Pairs, Table, Timelines} from './collections';
import {defaultConfig, defaultLicense} from './config';
import type {ServerEvent} from './events';
import {defaultRoles} from './role';
import type {Run, Tactora} from './run';

export type Credentials = {password: string; mfaCode?: string; signsInByLink?: boolean};
export type Session = RawSession & {token: string; tokenCreateAt: number};
export type Mail = {to: string; subject: string; link?: string};
type Picture = {bytes: Buffer; mimeType: string};
export type StoredFile = {id: string; info: FileInfo & {id: string}; bytes: Buffer; publicKey: string};
export type ThreadMember = {isFollowing: boolean; lastViewedAt: number; updatedAt: number};
type RetentionPolicy = {post_duration: number};

export type ChatState = ReturnType<typeof createState>;

/** Everything that the server knows. The functions beside this file change it and tell the clients. */
export function createState() {
  const pluginManifests = new Table<{id: string; version: string}>('plugin');
  pluginManifests.save({id: CALLS_PLUGIN_ID, version: callsVersion().version});
  return {
    clock: new Clock(),
    listeners: new Set<(event: ServerEvent) => void>(),
    /** Off when the server runs for long and nobody reads its record of requests. */
    isRecording: true,
    /** When off, only the answer and the event name a post's pending id, and a repeated request makes a second post. */
    keepsPendingIds: true,

    config: defaultConfig(),
    license: defaultLicense(),
    preauthSecret: '',
    roles: defaultRoles(),
    termsOfService: new Table<{id: string; text: string}>('terms_of_service'),
    pluginManifests,
    sessionAttributes: new Array<Record<string, unknown>>(),
    /** By the id of a team or channel. */
    retentionPolicies: new Map<string, RetentionPolicy>(),
    /** Where shortened addresses lead. */
    redirects: new Map<string, string>(),
    /** The e-mails that a real server would have sent. */
    outbox: new Array<Mail>(),
    onMail: (_mail: Mail) => {},

    users: new Table<RawUser>('user'),
    /** By user, as are the next two. */
    credentials: new Map<string, Credentials>(),
    statuses: new Map<string, RawUserStatus>(),
    profileValues: new Map<string, Record<string, unknown>>(),
    profileFields: new Table<RawCustomProfileField>('profile_field'),
    /** By user, then category and name. */
    preferences: new Pairs<RawPreference>(),
    /** By token. */
    sessions: new Map<string, Session>(),
    /** A token that is older than this is replaced with the next answer. */
    tokenLifetime: Infinity,
    /** The new token for each old one, which still counts while requests with it may be on their way. */
    replacedTokens: new Map<string, string>(),
    /** The user whom each one-time link signs in, by its token. */
    signInLinks: new Map<string, string>(),
    /** Single sign-ons that wait for their exchange, by code. */
    loginCodes: new Map<string, {userId: string; challenge: string; state: string}>(),
    /** By the id of a user, team or emoji. */
    pictures: new Map<string, Picture>(),

    teams: new Table<RawTeam>('team'),
    /** By team and user. Former members stay, with a time of deletion. */
    teamMembers: new Pairs<RawTeamMembership>(),
    channels: new Table<RawChannel>('channel'),
    /** By channel and user. */
    channelMembers: new Pairs<RawChannelMembership>(),
    /** By user and team. */
    categories: new Pairs<RawCategory[]>(),
    /** The category's name, by channel. */
    managedCategories: new Map<string, string>(),
    /** The names of the channels in which only system admins post. */
    newsChannels: new Set<string>(),
    bookmarks: new Table<RawChannelBookmark>('bookmark'),
    remoteClusters: new Map<string, RemoteCluster>(),
    /** By channel and remote. */
    channelRemotes: new Pairs<RemoteCluster>(),

    posts: new Table<RawPost>('post'),
    postsInChannel: new Timelines<RawPost>(),
    repliesInThread: new Timelines<RawPost>(),
    /** By author and pending id. */
    sentPosts: new Pairs<RawPost>(),
    /** The ids of those whom a post mentions, by post. */
    mentions: new Map<string, string[]>(),
    /** By post, then user and emoji. */
    reactions: new Pairs<RawReaction>(),
    /** By post and user, as are the next two. */
    acknowledgements: new Pairs<PostAcknowledgement>(),
    threadMembers: new Pairs<ThreadMember>(),
    burnTimes: new Pairs<number>(),
    scheduledPosts: new Table<RawScheduledPost>('scheduled_post'),
    files: new Table<StoredFile>('file_info'),
    emojis: new Table<RawCustomEmoji>('emoji'),

    agents: new Table<Agent>('agent'),
    answers: new Table<Answer>('answer'),
    /** How long an agent takes for a word, in milliseconds. */
    agentPace: 40,

    callsConfig: defaultCallsConfig(),
    /** The running calls, by channel. */
    calls: new Map<string, Call>(),
    /** The channels in which calls were expressly switched on or off. */
    callSwitches: new Map<string, boolean>(),

    tactoras: new Table<Tactora>('tactora'),
    runs: new Table<Run>('run'),

    groups: new Table<RawGroup>('group'),
    /** By group and the id of a user who is in it, or of a team or channel that it is tied to. */
    groupLinks: new Pairs<true>(),
    /** By the name of their property group and their id, as are the values. */
    propertyFields: new Pairs<RawPropertyField>(),
    propertyValues: new Pairs<RawPropertyValue>(),
  };
}
