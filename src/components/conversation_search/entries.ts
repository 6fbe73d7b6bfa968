import type {IntlShape} from 'react-intl';

import {General} from '@/constants/general';
import type {ChannelModel} from '@/database/models/channel';
import type {UserModel} from '@/database/models/user';
import type {RawChannel} from '@/types/channel';
import {sortChannelsByDisplayName} from '@/utils/channel';
import {getCollator} from '@/utils/collator';
import type {AnyChannel} from '@/utils/fields';
import {containsWords, normalizeForSearch} from '@/utils/search_words';
import {displayUsername} from '@/utils/user';

import {MAX_RESULTS, type StoredMatches} from './stored_matches';

/** A row that leads to a conversation. */
export type Entry =
  | {kind: 'threads'; id: string}
  | {kind: 'joined'; id: string; channel: ChannelModel}
  | {kind: 'person'; id: string; user: UserModel}
  | {kind: 'unjoined'; id: string; channel: RawChannel};

const MAX_ENTRIES = MAX_RESULTS + 1;

export const joinedEntry = (channel: ChannelModel): Entry => ({kind: 'joined', id: channel.id, channel});
const personEntry = (user: UserModel): Entry => ({kind: 'person', id: user.id, user});
const unjoinedEntry = (channel: RawChannel): Entry => ({kind: 'unjoined', id: channel.id, channel});

/** The best matches first: what the user is in comes before what they could join, a name's start before its middle. */
export function rankEntries(intl: IntlShape, stored: StoredMatches, found: readonly RawChannel[]): Entry[] {
  const remote = sortOutRemote(found, stored);
  const byName = <Channel extends AnyChannel>(channels: readonly Channel[]) =>
    [...channels].sort((a, b) => sortChannelsByDisplayName(intl.locale, a, b));
  const threadsLabel = intl.formatMessage({id: 'threads', defaultMessage: 'Threads'});
  const threads: Entry[] =
    stored.isCRTEnabled && startsWith(threadsLabel, stored.term) ? [{kind: 'threads', id: 'threads'}] : [];

  return bestEntries([
    [...threads, ...stored.channelsMatchStart.map(joinedEntry)],
    stored.channelsMatch.map(joinedEntry),
    stored.usersMatchStart.map(personEntry),
    byName(stored.archivedChannels).map(joinedEntry),
    remote.startWith.sort(sortByLastPostAt).map(unjoinedEntry),
    peopleAmongChannels(intl.locale, stored.usersMatch, remote.matches),
    byName(remote.archived).map(unjoinedEntry),
  ]);
}

/**
 * The row that Enter takes: the first one, other than a group, whose name begins with the term (it is in `atStart`). If
 * there is none, the first of all rows.
 */
export function bestEntry(entries: readonly Entry[], atStart: ReadonlyArray<{id: string}>): Entry | undefined {
  const ids = new Set(atStart.map(({id}) => id));
  return entries.find((entry) => entry.kind === 'threads' || (ids.has(entry.id) && !isGroup(entry))) ?? entries[0];
}

function isGroup(entry: Entry): boolean {
  return entry.kind === 'joined' && entry.channel.type === General.GM_CHANNEL;
}

/** Adds one group after another until the list is long enough. */
export function bestEntries(groups: Entry[][]): Entry[] {
  const entries = groups.reduce((list, group) => (list.length < MAX_RESULTS ? [...list, ...group] : list));
  return entries.filter(({id}, index) => entries.findIndex((other) => other.id === id) === index).slice(0, MAX_ENTRIES);
}

function sortOutRemote(found: readonly RawChannel[], stored: StoredMatches) {
  const listed = [...stored.channelsMatchStart, ...stored.channelsMatch, ...stored.archivedChannels];
  const listedIds = new Set(listed.map(({id}) => id));
  const further = found.filter(
    ({id, team_id, display_name}) =>
      !listedIds.has(id) && stored.teamIds.has(team_id) && containsWords([display_name], stored.term),
  );
  const isAtStart = ({display_name}: RawChannel) => startsWith(display_name, stored.term);
  return {
    startWith: further.filter((channel) => !channel.delete_at && isAtStart(channel)),
    matches: further.filter((channel) => !channel.delete_at && !isAtStart(channel)),
    archived: further.filter((channel) => channel.delete_at),
  };
}

function startsWith(name: string, term: string): boolean {
  return normalizeForSearch(name).startsWith(normalizeForSearch(term));
}

function sortByLastPostAt(a: RawChannel, b: RawChannel): number {
  return a.last_post_at - b.last_post_at;
}

function peopleAmongChannels(locale: string, users: readonly UserModel[], channels: readonly RawChannel[]): Entry[] {
  const collator = getCollator(locale, {numeric: true});
  return [
    ...users.map((user) => ({name: displayUsername(user, locale), entry: personEntry(user)})),
    ...channels.map((channel) => ({name: channel.display_name, entry: unjoinedEntry(channel)})),
  ]
    .sort((a, b) => collator.compare(a.name.toLowerCase(), b.name.toLowerCase()))
    .map(({entry}) => entry);
}
