import {inspect} from 'node:util';

import {eventually} from '@test/eventually';
import {
  aBookmark,
  aCategory,
  aChannel,
  aCustomEmoji,
  aGroup,
  aPost,
  aPreference,
  aPropertyField,
  aPropertyValue,
  aReaction,
  aRole,
  aScheduledPost,
  aTeam,
  aTeamMembership,
  aThread,
  aUser,
} from '@test/fixtures';
import {memory} from '@test/memory';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {setTriggerId} from '@/actions/slots';
import {Events} from '@/constants/events';
import {AGENTS_PLUGIN_ID, CALLS_PLUGIN_ID} from '@/constants/plugins';
import {WebsocketEvents} from '@/constants/websocket';
import {DatabaseManager} from '@/database/manager';
import {serverSchema} from '@/database/schema/server';
import {connectRouter} from '@/managers/navigation/root';
import {events} from '@/platform/events';
import {testDevice} from '@/platform/testing';
import type {Subscription} from '@/platform/types';
import {newCurrentCall, setCurrentCallConnected} from '@/plugins/calls/current_call';
import {liveConnection} from '@/plugins/calls/live_connection';
import {setConfig} from '@/plugins/calls/server_calls';
import {setCallsState, getCallsState} from '@/plugins/calls/state';
import {beginToFollow} from '@/plugins/tactoras/followed';
import {delay} from '@/utils/promises';

import {EVENT_HANDLERS} from './events';

// The app has nothing to do for these.
const {
  HELLO: _hello,
  PING: _ping,
  PONG: _pong,
  APPS_FRAMEWORK_REFRESH_BINDINGS: _bindings,
  CHANNEL_SCHEME_UPDATED: _scheme,
  GROUP_ASSOCIATED_TO_CHANNEL: _associated,
  GROUP_DISSOCIATED_TO_CHANNEL: _dissociated,
  INCREASE_POST_VISIBILITY_BY_ONE: _visibility,
  STOP_TYPING: _stopTyping,
  WEBRTC: _webrtc,
  ...HEARD
} = WebsocketEvents;

type Sample = Record<string, unknown> & {in?: {channel_id?: string; team_id?: string; user_id?: string}};

/** Later than anything that the practice server has made. */
const LATER = 9e12;
const session = {channel_id: 'channel', session_id: 'bobs', user_id: 'other'};
const order = {channel_id: 'channel', session_id: 'mine'};
const run = {id: 'run', channel_id: 'channel', name: 'Release', create_at: 1, update_at: 1, end_at: 0, checklists: []};
const bookmark = aBookmark();
const bor = aPost({id: 'bor', type: 'burn_on_read', user_id: 'other', metadata: {expire_at: LATER}});
const category = aCategory({id: 'new-category', type: 'custom'});
const group = {group_id: 'group', user_id: 'user', team_id: 'team'};
const attributes = {object_type: 'session', property_field: aPropertyField({id: 'attribute'})};
const posted = (post: ReturnType<typeof aPost>) => ({post: JSON.stringify(post), in: {channel_id: post.channel_id}});

/** One event of each kind. The order matters, since each must find something to change. */
const SAMPLES: Record<keyof typeof HEARD, Sample> = {
  POSTED: posted(aPost({id: 'new', user_id: 'other', create_at: 5000})),
  EPHEMERAL_MESSAGE: posted(aPost({id: 'ephemeral', type: 'system_ephemeral', create_at: 5001})),
  POST_EDITED: posted(
    aPost({id: 'new', user_id: 'other', create_at: 5000, update_at: 6000, edit_at: 6000, message: 'edited'}),
  ),
  POST_TRANSLATION_UPDATED: {object_id: 'new', translations: {en: {state: 'processing'}}},
  POST_UNREAD: {msg_count: 0, msg_count_root: 0, mention_count: 1, last_viewed_at: 900, in: {channel_id: 'channel'}},
  CHANNEL_VIEWED: {channel_id: 'channel'},
  MULTIPLE_CHANNELS_VIEWED: {channel_times: {'town-square': 9000}},
  POST_ACKNOWLEDGEMENT_ADDED: {acknowledgement: {user_id: 'other', post_id: 'new', acknowledged_at: 7000}},
  POST_ACKNOWLEDGEMENT_REMOVED: {acknowledgement: {user_id: 'other', post_id: 'new', acknowledged_at: 0}},
  REACTION_ADDED: {reaction: aReaction({post_id: 'new'})},
  REACTION_REMOVED: {reaction: aReaction({post_id: 'new'})},
  THREAD_UPDATED: {thread: JSON.stringify(aThread({id: 'new', unread_replies: 1})), in: {team_id: 'team'}},
  THREAD_READ_CHANGED: {thread_id: 'new', timestamp: 8000, unread_mentions: 0, unread_replies: 0},
  THREAD_FOLLOW_CHANGED: {thread_id: 'new', state: false, reply_count: 1},
  BOR_POST_REVEALED: {post: bor, recipients: ['user'], in: {channel_id: 'channel'}},
  BURN_ON_READ_ALL_REVEALED: {post_id: 'own-bor', sender_expire_at: LATER, in: {channel_id: 'channel'}},
  BOR_POST_BURNED: {post_id: 'bor', in: {channel_id: 'channel'}},
  POST_DELETED: posted(aPost({id: 'new', user_id: 'other', create_at: 5000})),
  SCHEDULED_POST_CREATED: {scheduledPost: aScheduledPost()},
  SCHEDULED_POST_UPDATED: {scheduledPost: aScheduledPost({message: 'later still', update_at: 2000})},
  SCHEDULED_POST_DELETED: {scheduledPost: aScheduledPost()},
  FILE_DOWNLOAD_REJECTED: {file_id: 'file', rejection_reason: 'A virus', download_type: 'file'},
  SHOW_TOAST: {message: 'Done'},
  OPEN_DIALOG: {dialog: {trigger_id: 'trigger', url: '', dialog: {title: 'Feedback', elements: []}}},
  TYPING: {user_id: 'other', parent_id: '', in: {channel_id: 'channel'}},

  TACTORA_RUN_CREATED: {payload: {tactora_run: run}},
  TACTORA_RUN_UPDATED: {payload: {...run, name: 'Release 2', update_at: 2}},
  TACTORA_RUN_UPDATED_INCREMENTAL: {
    payload: {id: 'run', tactora_run_updated_at: 3, changed_fields: {name: 'Release 3'}},
  },

  STATUS_CHANGED: {user_id: 'user', status: 'dnd'},
  USER_UPDATED: {user: aUser({id: 'other', username: 'robert', update_at: LATER})},
  USER_ROLE_UPDATED: {user_id: 'user', roles: 'system_user system_admin'},
  ROLE_UPDATED: {role: aRole({id: 'role_system_user', permissions: ['create_team']})},
  MEMBERROLE_UPDATED: {member: aTeamMembership({roles: 'team_user team_admin'})},
  CUSTOM_PROFILE_ATTRIBUTES_FIELD_CREATED: {field: aPropertyField({id: 'cpa'})},
  CUSTOM_PROFILE_ATTRIBUTES_FIELD_UPDATED: {field: aPropertyField({id: 'cpa', name: 'Office', update_at: 2000})},
  CUSTOM_PROFILE_ATTRIBUTES_VALUES_UPDATED: {user_id: 'other', values: {cpa: 'Hanoi'}},
  CUSTOM_PROFILE_ATTRIBUTES_FIELD_DELETED: {field_id: 'cpa'},
  PREFERENCE_CHANGED: {preference: aPreference()},
  PREFERENCES_CHANGED: {preferences: [aPreference({value: 'false'})]},
  PREFERENCES_DELETED: {preferences: [aPreference()]},
  EMOJI_ADDED: {emoji: aCustomEmoji()},
  CONFIG_CHANGED: {config: {SiteName: 'Another'}},
  PROPERTY_FIELD_CREATED: attributes,
  PROPERTY_FIELD_UPDATED: {property_field: aPropertyField({id: 'attribute', name: 'Floor', update_at: 2000})},
  PROPERTY_VALUES_UPDATED: {values: [aPropertyValue({value: 'secret'})]},
  PROPERTY_FIELD_DELETED: {field_id: 'attribute'},

  GROUP_RECEIVED: {group: aGroup()},
  GROUP_MEMBER_ADD: {group_member: group},
  GROUP_MEMBER_DELETE: {group_member: group},
  GROUP_ASSOCIATED_TO_TEAM: {group_team: group},
  GROUP_DISSOCIATED_TO_TEAM: {group_team: group},
  CATEGORY_CREATED: {category, in: {team_id: 'team'}},
  CATEGORY_UPDATED: {updatedCategories: [{...category, display_name: 'Projects'}], in: {team_id: 'team'}},
  CATEGORY_ORDER_UPDATED: {order: ['x', 'y', 'z', 'new-category'], in: {team_id: 'team'}},
  CATEGORY_DELETED: {category_id: 'new-category', in: {team_id: 'team'}},
  CHANNEL_BOOKMARK_CREATED: {bookmark, in: {channel_id: 'channel'}},
  CHANNEL_BOOKMARK_UPDATED: {
    bookmarks: {updated: {...bookmark, display_name: 'Manual', update_at: 2000}},
    in: {channel_id: 'channel'},
  },
  CHANNEL_BOOKMARK_SORTED: {bookmarks: [{...bookmark, sort_order: 3, update_at: 3000}], in: {channel_id: 'channel'}},
  CHANNEL_BOOKMARK_DELETED: {bookmark: {...bookmark, delete_at: 4000, update_at: 4000}, in: {channel_id: 'channel'}},

  AGENTS_POST_UPDATE: {post_id: 'new', control: 'start'},
  AGENTS_TOOL_CALL_STATUS: {post_id: 'new', next: 'Hello'},
  AGENTS_CONVERSATION_UPDATED: {conversation_id: 'conversation'},
  PLUGIN_ENABLED: {manifest: {id: AGENTS_PLUGIN_ID, version: '2.0.0'}},
  PLUGIN_DISABLED: {manifest: {id: CALLS_PLUGIN_ID}},
  PLUGIN_STATUSES_CHANGED: {},

  CALLS_CALL_STATE: {
    channel_id: 'channel',
    call: {id: 'call', start_at: 1, owner_id: 'user', host_id: 'user', sessions: {mine: {...order, user_id: 'user'}}},
  },
  CALLS_USER_JOINED: session,
  CALLS_USER_UNMUTED: session,
  CALLS_USER_MUTED: session,
  CALLS_USER_VOICE_ON: session,
  CALLS_USER_VOICE_OFF: session,
  CALLS_USER_RAISE_HAND: {...session, raised_hand: 5},
  CALLS_USER_UNRAISE_HAND: {...session, raised_hand: 0},
  CALLS_USER_REACTED: {...session, emoji: {name: 'tada'}, timestamp: 5},
  CALLS_SCREEN_ON: session,
  CALLS_SCREEN_OFF: session,
  CALLS_CAPTION: {...session, text: 'Hello'},
  CALLS_JOB_STATE: {channel_id: 'channel', jobState: {type: 'recording', start_at: 5}},
  CALLS_HOST_CHANGED: {channel_id: 'channel', hostID: 'other'},
  CALLS_HOST_MUTE: order,
  CALLS_HOST_LOWER_HAND: order,
  CALLS_HOST_REMOVED: order,
  CALLS_USER_DISMISSED_NOTIFICATION: {userID: 'user', callID: 'call'},
  CALLS_USER_LEFT: session,
  CALLS_CALL_END: {channel_id: 'channel'},
  CALLS_CALL_START: {id: 'next-call', channelID: 'channel', start_at: 9, owner_id: 'other', host_id: 'other'},
  CALLS_CHANNEL_DISABLED: {channel_id: 'channel'},
  CALLS_CHANNEL_ENABLED: {channel_id: 'channel'},

  CHANNEL_CREATED: {channel_id: 'unknown', team_id: 'team'},
  DIRECT_ADDED: {teammate_id: 'other', in: {channel_id: 'conversation'}},
  GROUP_ADDED: {teammate_ids: ['user', 'other'], in: {channel_id: 'conversation'}},
  CHANNEL_UPDATED: {channel: aChannel({display_name: 'Renamed', update_at: LATER}), in: {channel_id: 'channel'}},
  CHANNEL_MEMBER_UPDATED: {
    channelMember: {channel_id: 'channel', user_id: 'user', roles: 'channel_user channel_admin'},
  },
  CHANNEL_CONVERTED: {channel_id: 'channel'},
  USER_ADDED: {user_id: 'other', in: {channel_id: 'channel'}},
  CHANNEL_DELETED: {channel_id: 'town-square', delete_at: 9000},
  CHANNEL_UNARCHIVED: {channel_id: 'town-square'},
  USER_REMOVED: {channel_id: 'channel', in: {user_id: 'user'}},
  UPDATE_TEAM: {team: aTeam({display_name: 'Renamed', update_at: LATER})},
  LEAVE_TEAM: {team_id: 'team', user_id: 'user'},
  ADDED_TO_TEAM: {team_id: 'team', user_id: 'user'},
  DELETE_TEAM: {team: aTeam()},
  RESTORE_TEAM: {team: aTeam()},
};

let router: Subscription | undefined;

afterEach(() => {
  router?.remove();
  jest.restoreAllMocks();
  liveConnection.current = undefined;
});

const names = Object.keys(SAMPLES) as Array<keyof typeof SAMPLES>;

async function hear(serverUrl: string, name: keyof typeof SAMPLES, {in: place, ...data}: Sample = SAMPLES[name]) {
  const broadcast = {user_id: '', channel_id: '', team_id: '', ...place};
  const event = {event: HEARD[name], data, broadcast, seq: 0};
  await Promise.allSettled((EVENT_HANDLERS.get(event.event) ?? []).map(async (handle) => handle(serverUrl, event)));
}

/** Alice follows the runs of "channel" and waits for a dialog. All servers that this makes have the same ids. */
async function usedServer() {
  const signedIn = await signedInServer({
    currentChannelId: 'channel',
    posts: [aPost(), aPost({id: 'own-bor', type: 'burn_on_read'})],
    config: {TimeBetweenUserTypingUpdatesMilliseconds: '0'},
  });
  const {serverUrl} = signedIn;
  setConfig(serverUrl, {pluginEnabled: true, EnableRinging: true});
  setCallsState(serverUrl, {...getCallsState(serverUrl), myUserId: 'user'});
  beginToFollow(serverUrl, 'channel')();
  setTriggerId(serverUrl, 'trigger', 'channel');
  return signedIn;
}

function joinCall({serverUrl}: SignedInServer) {
  newCurrentCall(serverUrl, 'channel', 'user');
  setCurrentCallConnected(serverUrl, 'channel', 'mine');
}

/** Records the app's events, and what is asked of the joined call. */
function listen() {
  const heard: unknown[] = [];
  const note = (name: string) => () => void heard.push(name);
  const call = {disconnect: note('disconnect'), mute: note('mute'), unraiseHand: note('unraiseHand')};
  liveConnection.current = call as unknown as typeof liveConnection.current;
  router = connectRouter(testDevice.router.port);
  jest.spyOn(events, 'emit').mockImplementation((...event) => void heard.push(event));
  return heard;
}

const print = (value: unknown) => inspect(value, {depth: 5, sorted: true, maxArrayLength: null, maxStringLength: null});

/** What is stored and remembered about the server, was requested from it, and shows on the device. */
async function stateOf({serverUrl, server, database}: SignedInServer) {
  const names = serverSchema.models.map(({schema}) => schema.name);
  const rows = await Promise.all(names.map(async (name) => [name, await database.table(name).fetch()]));
  return [
    JSON.stringify(rows),
    ...memory.ofServers.map((read) => print(read(serverUrl))),
    ...memory.shared.map((read) => print(read())),
    print(testDevice.router.moves()),
    print(testDevice.alerts.current()?.title),
    print(server.requests),
  ];
}

/** The state after nothing has changed for a moment. */
async function settledStateOf(signedIn: SignedInServer): Promise<string[]> {
  const state = await stateOf(signedIn);
  await delay(30);
  const later = await stateOf(signedIn);
  return print(state) === print(later) ? state : settledStateOf(signedIn);
}

// Stands first: what the next test leaves on the screen would look like what these events show.
test('no event of another server changes anything of the first one, whether it names the same ids or none', async () => {
  const signedIn = await usedServer();
  const other = await usedServer();
  await DatabaseManager.setActiveServerDatabase(signedIn.serverUrl);
  joinCall(signedIn);
  const heard = listen();
  // `false` means that the server is not the active one.
  const ofOther = [other.serverUrl, print([Events.CRT_TOGGLED, false])];
  const stateOfFirst = async () => [
    ...(await stateOf(signedIn)),
    ...memory.workings.map((read) => print(read(signedIn.serverUrl))),
    ...heard.map(print).filter((text) => !ofOther.some((mark) => text.includes(mark))),
  ];
  const before = await stateOfFirst();
  for (const name of names) {
    await hear(other.serverUrl, name, {});
    await hear(other.serverUrl, name);
    expect([name, ...(await stateOfFirst())]).toEqual([name, ...before]);
  }
  await settledStateOf(other);
  expect(await stateOfFirst()).toEqual(before);
});

test('every event of the server changes something', async () => {
  const signedIn = await usedServer();
  joinCall(signedIn);
  const heard = listen();
  const unheard: string[] = [];
  for (const name of names) {
    const before = print(await settledStateOf(signedIn));
    heard.length = 0;
    await hear(signedIn.serverUrl, name);
    const isHeard = async () => heard.length > 0 || print(await stateOf(signedIn)) !== before;
    await eventually(async () => expect(await isHeard()).toBe(true), {times: 300}).catch(() => unheard.push(name));
  }
  expect(unheard).toEqual([]);
});
