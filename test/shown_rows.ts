import {queryAllChannels, queryAllMyChannelsForTeam, queryMyChannelsOf} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {queryMyTeams} from '@/database/queries/team';
import {queryThreads} from '@/database/queries/thread';
import {getCurrentUser} from '@/database/queries/user';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

/** The tables of which every row shows somewhere. */
const WHOLE_TABLES = [
  'Category',
  'Config',
  'GroupMembership',
  'MyTeam',
  'Preference',
  'ScheduledPost',
  'Team',
  'TeamMembership',
] as const;

/** The tables of which only the rows of the user, of their roles and of the channels in their list show. */
const OTHER_TABLES = ['Channel', 'ChannelInfo', 'MyChannel', 'MyChannelSettings', 'Role', 'System', 'User'] as const;

const SYSTEM_VALUES = ['AGENTS_VERSION', 'LICENSE', 'TACTORAS_VERSION'];

/** What differs from device to device, and numbers that are fetched when their channel opens. */
const NOT_COMPARED = new Set([
  'filesCount',
  'guestCount',
  'lastFetchedAt',
  'lastViewedAt',
  'manuallyUnread',
  'memberCount',
  'pinnedPostCount',
  'status',
  'updateAt',
  'viewedAt',
]);

/** What a device has stored and its user can see without opening a channel: a line for each value. */
export async function shownRows(database: Database): Promise<string[]> {
  const [me, teams, categories] = await Promise.all([
    getCurrentUser(database),
    queryMyTeams(database).fetch(),
    database.table('Category').fetch(),
  ]);
  const listed = queryAllChannels(database).where({deleteAt: 0, teamId: oneOf(['', ...teams.map(({id}) => id)])});
  const channels = await queryMyChannelsOf(database, listed).fetch();
  const roleNames = [me, ...teams, ...channels].flatMap((holder) => holder?.roles.split(' ') ?? []);
  const roleIds = (await database.table('Role').fetch()).flatMap(({id, name}) => (roleNames.includes(name) ? id : []));
  const shownIds = new Set([me?.id, ...roleIds, ...channels.map(({id}) => id), ...SYSTEM_VALUES]);

  const wholes = WHOLE_TABLES.map(async (name) =>
    (await database.table(name).fetch()).flatMap((row) => lines(name, row)),
  );
  const others = OTHER_TABLES.map(async (name) =>
    (await database.table(name).fetch()).flatMap((row) => (shownIds.has(row.id) ? lines(name, row) : [])),
  );
  const places = categories.map(async ({id, teamId}) => {
    // Nobody has sorted the channels by hand, so the order of these rows shows nowhere.
    const links = await database.table('CategoryChannel').where({categoryId: id}).sortBy('channelId').fetch();
    // A channel that has moved to another team keeps its old link until the next synchronisation. No sidebar shows it.
    const inTeam = new Set(await queryAllMyChannelsForTeam(database, teamId).fetchIds());
    const listedIds = links.map(({channelId}) => channelId).filter((each) => inTeam.has(each) && shownIds.has(each));
    return `Category ${id}: ${listedIds.join()}`;
  });
  const unread = (await getIsCRTEnabled(database))
    ? await queryThreads(database, {includeDmGm: true, onlyUnreads: true}).fetch()
    : [];
  const threads = unread.map(
    ({id, replyCount, unreadReplies, unreadMentions}) =>
      `Thread ${id}: ${[replyCount, unreadReplies, unreadMentions].join()}`,
  );
  return [...(await Promise.all([...wholes, ...others, ...places])), ...threads].flat().sort();
}

function lines(table: string, row: {id: string}): string[] {
  const {id, ...values}: Record<string, unknown> = JSON.parse(JSON.stringify(row));
  // The device chooses the id of a preference. A channel that was read keeps the number of what came since, and one
  // that was marked as unread from a reply on has none to count while threads are collapsed.
  const key = table === 'Preference' ? [values.category, values.name] : id;
  const isRead = values.isUnread === false || values.messageCount === 0;
  const shown = isRead ? {...values, isUnread: false, messageCount: 0} : values;
  return Object.entries(shown).flatMap(([column, value]) =>
    NOT_COMPARED.has(column) ? [] : `${table} ${String(key)} ${column}: ${JSON.stringify(value)}`,
  );
}
