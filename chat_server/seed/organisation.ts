/*
 * Builds the sample company from the plans below and the talk written elsewhere.
 * `seedOrganisation` sets the configuration, has `foundCompany` create people, teams and channels
 * at a moment 90 days back, and then plays the talk at its own times. The lookup by channel name
 * that `foundCompany` returns ties the steps together. Archiving, the sidebar, the link to another
 * workspace and the scheduled post come last, because they build on channels that already exist.
 */
import {DAY} from '@/constants/durations';
import {General} from '@/constants/general';
import type {RawChannel} from '@/types/channel';
import type {RawTeam} from '@/types/team';

import type {Cast} from '../cast';
import {found} from '../http/errors';
import {categoriesOf, saveCategories} from '../state/category';
import {archiveChannel} from '../state/channel';
import {newId} from '../state/ids';
import {savePreferences} from '../state/preference';
import type {ChatState} from '../state/state';
import {chooseStatus} from '../state/status';
import {findChannelByName} from '../state/team';
import {CHANNEL_TALK, PRIVATE_TALK} from './conversations';
import {AGENT, NEWCOMER, PEOPLE, SECOND_AGENT} from './people';
import {richContent} from './rich_content';
import {seedRuns} from './runs';
import {play} from './script';

/**
 * Only the name is required. `members` and `admins` hold usernames, and the whole plan is spread
 * into `cast.addChannel` with the team and the creator added.
 */
type ChannelPlan = Partial<RawChannel> & {name: string; members?: string[]; admins?: string[]};

/**
 * Bots and people who sign in by link are left out, so a member list that wants them has to name
 * them.
 */
const STAFF = PEOPLE.filter((person) => !person.is_bot && !person.signsInByLink).map(({username}) => username);
/**
 * Also the members of the `engineers` group, which a line in `customer-questions` mentions.
 */
const ENGINEERS = ['mai', 'linh', 'duc', 'huy', 'priya'];

/**
 * The names are the keys by which the talk finds its channel. They must be unique across this list
 * and the support list, since the lookup goes by name alone and takes the first match. The default
 * channel is not planned here, as `foundCompany` looks it up.
 */
const VESK_CHANNELS: ChannelPlan[] = [
  {
    name: 'mobile-app',
    display_name: 'Mobile App',
    purpose: 'Building the app for Android and the browser',
    header: 'Version 2.4 ships on **Thursday**',
    members: [...ENGINEERS, 'tom', 'sofia'],
    admins: ['mai'],
  },
  {
    name: 'design',
    display_name: 'Design',
    purpose: 'Sketches, reviews and opinions about corners',
    members: ['mai', 'tom', 'sofia', 'linh'],
    admins: ['sofia'],
  },
  {
    name: 'releases',
    display_name: 'Releases',
    purpose: 'What was built and what went out',
    members: [...ENGINEERS, 'tom', 'buildbot'],
  },
  {name: 'company-news', display_name: 'Company News', purpose: 'Announcements, for reading only', members: STAFF},
  {name: 'off-topic', display_name: 'Off-Topic', purpose: 'Lunch, weekends and everything else', members: STAFF},
  {
    name: 'security',
    display_name: 'Security',
    type: 'P',
    purpose: 'Findings that are not public yet',
    banner_info: {
      enabled: true,
      text: '**Confidential:** nothing leaves this channel before the fix is out. Ask @duc when in doubt.',
      background_color: '#C43133',
    },
    members: ['mai', 'linh', 'duc'],
    admins: ['duc'],
  },
  {
    name: 'book-club',
    display_name: 'Book Club',
    purpose: 'One book a month, finishing it is optional',
    members: ['tom', 'thao', 'priya'],
  },
  {name: 'leadership', display_name: 'Leadership', type: 'P', members: ['linh', 'tom', 'thao']},
  {name: 'office-move', display_name: 'Office Move', purpose: 'Done: we have moved', members: STAFF},
];

/**
 * These go into the support team with jonas as creator. Everybody named here is also a member or
 * an admin of that team.
 */
const SUPPORT_CHANNELS: ChannelPlan[] = [
  {
    name: 'customer-questions',
    display_name: 'Customer Questions',
    purpose: 'Ask here when a ticket needs an engineer',
    members: ['mai', 'tom', 'jonas', 'huy', 'linh'],
  },
  {
    name: 'harbour-logistics',
    display_name: 'Harbour Logistics',
    type: 'P',
    purpose: 'Shared with our customer',
    members: ['mai', 'tom', 'jonas', 'amara'],
  },
];

/** VESK, a small company in the week of a release. */
export function seedOrganisation(state: ChatState, cast: Cast): void {
  // Only the named settings are replaced, the rest stay. Switches are the text `'true'`, not
  // booleans.
  Object.assign(state.config, {
    SiteName: 'VESK',
    EnableDeveloper: 'true',
    EnableEmailBatching: 'true',
    EnableGuestMagicLink: 'true',
    EnableSignUpWithOpenId: 'true',
    ExperimentalSharedChannels: 'true',
    FeatureFlagAppsEnabled: 'true',
    OpenIdButtonText: 'VESK ID',
  });
  const founding = Date.now() - 90 * DAY;
  const {vesk, channel} = state.clock.at(founding, () => foundCompany(state, cast));

  seedRuns(state, cast, channel);

  const rich = richContent(state);
  for (const [name, talk] of Object.entries(CHANNEL_TALK)) {
    // Both sources are merged and the largest age comes first, so ages 35, 2880 and 1680 are
    // played as 2880, 1680, 35. The spread makes a new array, so sorting leaves `CHANNEL_TALK` as
    // it is. Rich content under a name that has no entry in `CHANNEL_TALK` is not played.
    const lines = [...talk, ...(rich[name] ?? [])].sort((a, b) => b.ago - a.ago);
    play(state, cast, channel(name), lines);
  }
  for (const {people, lines} of PRIVATE_TALK) {
    // Created at the founding, so that the conversation is older than its first line.
    const conversation = state.clock.at(founding, () => cast.addConversation(...people));
    play(state, cast, conversation, lines);
    showConversation(state, conversation);
  }
  // This has to follow the loop that plays the talk, so that the channel is still open when its
  // line is written. That line is dated 21 days back, a day before the archiving.
  state.clock.at(Date.now() - 20 * DAY, () => archiveChannel(state, channel('office-move'), cast.user('thao')));
  arrangeSidebar(state, cast, vesk, channel);
  // Names are kept here, not ids; the route for read-only channels sends them out as they are.
  state.newsChannels.add('company-news');
  connectWorkspaces(state, channel('harbour-logistics'));
  // Sent as a request by the newcomer, so it takes the same path as one from the app instead of
  // writing to the state directly.
  cast.as(NEWCOMER).request('POST', '/api/v4/posts/schedule', {
    channel_id: channel('design').id,
    message: 'Good morning! Does anybody have ten minutes to look at the new empty screens with me?',
    scheduled_at: Date.now() + 2 * DAY,
  });
}

function connectWorkspaces(state: ChatState, sharedChannel: RawChannel) {
  const names = {harbour: 'Harbour Logistics', lantern: 'Lantern Maps'};
  for (const [id, name] of Object.entries(names)) {
    const site = `https://chat.${id}.example`;
    state.remoteClusters.set(id, {
      remote_id: id,
      name: id,
      display_name: name,
      site_url: site,
      last_ping_at: Date.now(),
    });
  }
  // Both workspaces are registered above, but only `harbour` is linked to a channel; `lantern`
  // stays known and unconnected.
  state.channelRemotes.set(sharedChannel.id, 'harbour', found(state.remoteClusters.get('harbour'), 'remote_cluster'));
  sharedChannel.shared = true;
}

/**
 * The order is fixed by what each step needs: people and agents before the teams that list them,
 * teams before the channels that carry their ids, and channels before the bookmarks.
 */
function foundCompany(state: ChatState, cast: Cast) {
  addPeople(state, cast);
  for (const agent of [{username: AGENT}, {username: SECOND_AGENT, first_name: 'Scribe'}]) {
    chooseStatus(state, cast.addAgent(agent).id, 'online');
  }
  const vesk = cast.addTeam({
    name: 'vesk',
    display_name: 'VESK',
    description: 'Everybody at VESK',
    members: [...STAFF, AGENT, SECOND_AGENT, 'buildbot'],
    admins: ['linh'],
  });
  const support = cast.addTeam({
    name: 'support',
    display_name: 'Worldwide Support',
    description: 'Where we help our customers',
    members: ['mai', 'tom', 'huy', 'linh', 'amara'],
    admins: ['jonas'],
  });
  cast.addTeam({
    name: 'club',
    display_name: 'Weekend Club',
    description: 'Open to everybody',
    members: ['linh', 'tom'],
  });
  // The default channel is looked up and not added, so it must exist once the team has been
  // created. Only the one of the first team is included.
  const channels = [
    found(findChannelByName(state, vesk.id, General.DEFAULT_CHANNEL), 'channel'),
    ...VESK_CHANNELS.map((plan) => cast.addChannel({...plan, team_id: vesk.id, creator_id: cast.user('linh').id})),
    ...SUPPORT_CHANNELS.map((plan) =>
      cast.addChannel({...plan, team_id: support.id, creator_id: cast.user('jonas').id}),
    ),
  ];
  // A misspelt name ends in an error from `found` instead of handing `undefined` to a later step.
  const channel = (name: string) =>
    found(
      channels.find((entry) => entry.name === name),
      'channel',
    );

  cast.addGroup({name: 'engineers', display_name: 'Engineers', members: ENGINEERS});
  cast.addEmoji('vesk_star');
  addBookmarks(cast, channel('mobile-app'));
  return {vesk, channel};
}

function addBookmarks(cast: Cast, {id}: RawChannel): void {
  // The file comes first because the second bookmark needs its id.
  const plan = cast.addFile('test-plan.txt', 'Sign in, write, go offline, write again, come back.\n', {
    user_id: cast.user('tom').id,
    channel_id: id,
  });
  for (const bookmark of [
    {type: 'link', display_name: 'Release checklist', link_url: 'https://example.com/checklist', emoji: ':rocket:'},
    {type: 'file', display_name: 'Test plan', file_id: plan.id},
    {type: 'link', display_name: 'Roadmap', link_url: 'https://example.com/roadmap'},
  ]) {
    cast.as('tom').request('POST', `/api/v4/channels/${id}/bookmarks`, bookmark);
  }
}

function addPeople(state: ChatState, cast: Cast): void {
  const now = state.clock.now();
  // One field is saved before the loop, as each person's value is stored under its id.
  const office = state.profileFields.save({
    id: newId(),
    group_id: newId(),
    name: 'Office',
    type: 'text',
    target_id: '',
    target_type: 'user',
    create_at: now,
    update_at: now,
    delete_at: 0,
    attrs: {sort_order: 0},
  });
  // `zone`, `customStatus` and `status` are taken out of `fields`, so they do not reach `addUser`
  // as they are: the first two are reshaped below and the status is set once the user has an id.
  for (const {zone = 'Asia/Ho_Chi_Minh', customStatus, status, ...fields} of PEOPLE) {
    const {id, is_bot} = cast.addUser({
      ...fields,
      timezone: {useAutomaticTimezone: 'true', automaticTimezone: zone, manualTimezone: ''},
      props: customStatus ? {customStatus: JSON.stringify({...customStatus, duration: ''})} : {},
    });
    if (status) {
      chooseStatus(state, id, status);
    }
    if (!is_bot) {
      // The office is read from the time zone: `Asia/Ho_Chi_Minh` gives `Ho_Chi_Minh` and then `Ho
      // Chi Minh`. The zone therefore needs a slash with the city right behind it.
      state.profileValues.set(id, {[office.id]: zone.split('/')[1].replaceAll('_', ' ')});
    }
  }
}

/** A conversation stands in somebody's sidebar only while a preference says so. */
function showConversation(state: ChatState, {id, type}: RawChannel): void {
  const members = state.channelMembers.keysOf(id);
  for (const userId of members) {
    // A group is named by its channel id, a direct conversation by the other person's id. Each
    // member thus gets a different name in a direct one, and somebody alone in it gets their own
    // id.
    const name = type === 'G' ? id : (members.find((other) => other !== userId) ?? userId);
    savePreferences(state, userId, [
      {category: type === 'G' ? 'group_channel_show' : 'direct_channel_show', name, value: 'true'},
    ]);
  }
}

function arrangeSidebar(state: ChatState, cast: Cast, team: RawTeam, channel: (name: string) => RawChannel): void {
  const {id} = cast.user(NEWCOMER);
  // The first category serves as the favourites and as the pattern for the new one below. The copy
  // needs its own `newId()`, or two categories would share an id.
  const [favorites] = categoriesOf(state, id, team.id);
  saveCategories(state, id, team.id, [
    {...favorites, channel_ids: [channel('mobile-app').id]},
    {
      ...favorites,
      id: newId(),
      type: 'custom',
      display_name: 'Engineering',
      channel_ids: [channel('releases').id, channel('security').id],
    },
  ]);
}
