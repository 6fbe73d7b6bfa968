import {combineLatest, distinctUntilChanged, map, type Observable, of, switchMap} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {Preferences} from '@/constants/preference';
import {queryCategoriesByTeamIds} from '@/database/queries/category';
import {
  observeAllMyChannelNotifyProps,
  observeChannel,
  observeMutedChannelIds,
  queryAllChannels,
  queryAllMyChannelsForTeam,
} from '@/database/queries/channel';
import {filterAndSortMyChannels, makeChannelsMap} from '@/database/queries/channel_list';
import {queryMyChannelUnreads} from '@/database/queries/channel_unread';
import {observePreferenceAsBool, querySidebarPreferences} from '@/database/queries/preference';
import {observeCurrentChannelId, observeCurrentUserId, observeLastUnreadChannelId} from '@/database/queries/system';
import {observeDeactivatedUsers} from '@/database/queries/user';
import {has, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {holdWhileOpening} from '@/managers/reading';
import {getCollator} from '@/utils/collator';
import {select} from '@/utils/select';

import {type CategoryData, channelRow, flattenCategories, type FlattenedItem, keyExtractor} from './rows';
import type {ListSettings} from './rules';

type ListScope = {teamId: string; locale: string; isTablet: boolean; onlyUnreads: boolean};

const {CATEGORY_CHANNEL, PREFERENCE} = QX_TABLES.SERVER;
const {CHANNEL_APPROXIMATE_VIEW_TIME, CHANNEL_OPEN_TIME, DIRECT_CHANNEL_SHOW, GROUP_CHANNEL_SHOW, SIDEBAR_SETTINGS} =
  Preferences.CATEGORIES;

/** The rows of the channel list. Emits only when rows come, go or move, because each row observes its own records. */
export function observeFlattenedCategories(database: Database, scope: ListScope): Observable<FlattenedItem[]> {
  const observeRows = scope.onlyUnreads ? observeFlattenedUnreads : observeFlattenedCategoriesNormal;
  return observeRows(database, scope).pipe(distinctUntilChanged(areSameRows));
}

/** Whether the user has unread channels gathered above the categories. */
export function observeUnreadsOnTop(database: Database): Observable<boolean> {
  return observePreferenceAsBool(database, SIDEBAR_SETTINGS, Preferences.CHANNEL_SIDEBAR_GROUP_UNREADS);
}

function observeFlattenedUnreads(database: Database, {teamId, isTablet}: ListScope) {
  const myChannels = queryMyChannelUnreads(database, teamId);
  const unread$ = combineLatest([
    myChannels.observe(['isUnread', 'mentionsCount']),
    queryAllChannels(database).where(has(myChannels)).observe().pipe(map(makeChannelsMap)),
    observeAllMyChannelNotifyProps(database),
  ]).pipe(map(filterAndSortMyChannels));
  const beingRead$ = isTablet
    ? observeLastUnreadChannelId(database).pipe(switchMap((channelId) => observeChannel(database, channelId)))
    : of(undefined);

  return combineLatest([unread$, beingRead$]).pipe(
    map(([unread, first]) => (first ? [first, ...unread.filter(({id}) => id !== first.id)] : unread).map(channelRow)),
  );
}

function observeFlattenedCategoriesNormal(database: Database, scope: ListScope) {
  return combineLatest([
    observeCategoryData(database, scope),
    observeListSettings(database, scope.isTablet),
    observeUnreadsOnTop(database),
  ]).pipe(map((sources) => flattenCategories(...sources)));
}

function observeCategoryData(database: Database, scope: ListScope): Observable<CategoryData[]> {
  const categories = queryCategoriesByTeamIds(database, [scope.teamId]);
  return combineLatest([
    categories.sortBy('sortOrder').observe(['collapsed', 'sorting', 'type']),
    database.table(CATEGORY_CHANNEL).where(has(categories)).observe(['categoryId', 'sortOrder']),
    observeJoinedChannels(database, scope),
  ]).pipe(
    map(([all, links, joined]) =>
      all.map((category) => {
        const own = links.filter(({categoryId}) => categoryId === category.id);
        const sortOrders = new Map(own.map(({channelId, sortOrder}) => [channelId, sortOrder]));
        const entries = joined
          .filter(({channel}) => sortOrders.has(channel.id))
          .map((entry) => ({...entry, sortOrder: sortOrders.get(entry.channel.id) ?? 0}));
        return {category, entries};
      }),
    ),
  );
}

/** The joined channels by name. Names are only compared when a channel changes, because that takes long. */
function observeJoinedChannels(database: Database, {teamId, locale, isTablet}: ListScope) {
  const myChannels = queryAllMyChannelsForTeam(database, teamId);
  const memberships$ = myChannels.observe(['isUnread', 'lastPostAt', 'lastViewedAt', 'mentionsCount']);
  const collator = getCollator(locale, {numeric: true});
  const byName$ = queryAllChannels(database)
    .where(has(myChannels))
    .observe(['createAt', 'deleteAt', 'displayName', 'type'])
    .pipe(map((channels) => [...channels].sort((one, other) => collator.compare(one.displayName, other.displayName))));

  return combineLatest([
    byName$,
    (isTablet ? memberships$ : memberships$.pipe(holdWhileOpening())).pipe(map(makeChannelsMap)),
    observeMutedChannelIds(database),
  ]).pipe(
    map(([channels, memberships, mutedIds]) =>
      channels.flatMap((channel) => {
        const myChannel = memberships.get(channel.id);
        return myChannel ? {channel, myChannel, isMuted: mutedIds.has(channel.id)} : [];
      }),
    ),
  );
}

function observeListSettings(database: Database, isTablet: boolean): Observable<ListSettings> {
  const closed = database
    .table(PREFERENCE)
    .where({category: oneOf([DIRECT_CHANNEL_SHOW, GROUP_CHANNEL_SHOW]), value: 'false'});
  const views = database.table(PREFERENCE).where({category: oneOf([CHANNEL_APPROXIMATE_VIEW_TIME, CHANNEL_OPEN_TIME])});
  return combineLatest({
    currentUserId: observeCurrentUserId(database),
    currentChannelId: isTablet ? observeCurrentChannelId(database) : of(''),
    lastUnreadChannelId: isTablet ? observeLastUnreadChannelId(database) : of(''),
    closedIds: closed.observe().pipe(map((preferences) => new Set(preferences.map(({name}) => name)))),
    viewTimes: views.observe(['value']).pipe(map(latestByName)),
    deactivatedUsers: observeDeactivatedUsers(database),
    conversationLimit: observeConversationLimit(database),
  });
}

function latestByName(preferences: Array<{name: string; value: string}>) {
  const times = new Map<string, number>();
  for (const {name, value} of preferences) {
    times.set(name, Math.max(times.get(name) ?? 0, Number(value) || 0));
  }
  return times;
}

function observeConversationLimit(database: Database) {
  return select(
    querySidebarPreferences(database, Preferences.CHANNEL_SIDEBAR_LIMIT_DMS).observeFirst(),
    (preference) => {
      const limit = Number.parseInt(preference?.value ?? '', 10);
      return Number.isNaN(limit) ? Preferences.CHANNEL_SIDEBAR_LIMIT_DMS_DEFAULT : limit;
    },
  );
}

function areSameRows(before: FlattenedItem[], now: FlattenedItem[]) {
  return before.length === now.length && before.every((row, index) => keyExtractor(row) === keyExtractor(now[index]));
}
