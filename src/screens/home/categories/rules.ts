// Which channels a category lists, and in which order.
import {DMS_CATEGORY} from '@/constants/category';
import {General} from '@/constants/general';
import type {ChannelModel} from '@/database/models/channel';
import type {MyChannelModel} from '@/database/models/my_channel';
import type {CategorySorting, CategoryType} from '@/types/category';
import {isDMorGM} from '@/utils/channel';
import {getUserIdFromChannelName} from '@/utils/user';

export type CategoryChannelEntry = {
  channel: ChannelModel;
  myChannel: MyChannelModel;
  /** Its place in the user's own order. */
  sortOrder: number;
  isMuted: boolean;
};

export type ListSettings = {
  currentUserId: string;
  /** Empty on a phone, where no channel is open beside the list. */
  currentChannelId: string;
  /** The channel that was unread when it was opened: it keeps its place among the unread ones. Empty on a phone. */
  lastUnreadChannelId: string;
  /** The partner's id for a closed direct conversation, the channel's id for a closed group. */
  closedIds: ReadonlySet<string>;
  /** When the user's other devices have shown a channel. */
  viewTimes: ReadonlyMap<string, number>;
  deactivatedUsers: ReadonlyMap<string, {deleteAt: number}>;
  conversationLimit: number;
};

/** `entries` must already be sorted by name. */
export function listedEntries(
  {type, sorting}: {type: CategoryType; sorting: CategorySorting},
  entries: CategoryChannelEntry[],
  settings: ListSettings,
): CategoryChannelEntry[] {
  const open = filterManuallyClosedDms(filterArchivedChannels(entries, settings), settings);
  return sortChannels(sorting, type === DMS_CATEGORY ? filterAutoclosedDMs(open, settings) : open);
}

export function isUnreadChannel({myChannel, isMuted}: CategoryChannelEntry, settings: ListSettings): boolean {
  return (
    myChannel.mentionsCount > 0 || (myChannel.isUnread && !isMuted) || myChannel.id === settings.lastUnreadChannelId
  );
}

function filterArchivedChannels(entries: CategoryChannelEntry[], {currentChannelId}: ListSettings) {
  return entries.filter(({channel}) => channel.deleteAt === 0 || channel.id === currentChannelId);
}

function filterManuallyClosedDms(entries: CategoryChannelEntry[], settings: ListSettings) {
  const isClosed = (channel: ChannelModel) =>
    isDMorGM(channel) && settings.closedIds.has(partnerIdOf(channel, settings) ?? channel.id);
  return entries.filter((entry) => !isClosed(entry.channel) || isUnreadChannel(entry, settings));
}

/** Keeps the conversations that matter most, up to the limit; for unread ones there is always room. */
function filterAutoclosedDMs(entries: CategoryChannelEntry[], settings: ListSettings) {
  const isCurrent = ({channel}: CategoryChannelEntry) => channel.id === settings.currentChannelId;
  const candidates = entries.filter(
    (entry) => entry.myChannel.isUnread || isCurrent(entry) || !isStale(entry, settings),
  );
  const limit = Math.max(settings.conversationLimit, candidates.filter(({myChannel}) => myChannel.isUnread).length);
  const ranked = candidates.sort(
    (one, other) =>
      Number(isCurrent(other)) - Number(isCurrent(one)) ||
      Number(isUnreadChannel(other, settings)) - Number(isUnreadChannel(one, settings)) ||
      lastViewOf(other, settings) - lastViewOf(one, settings),
  );
  const kept = new Set(ranked.slice(0, limit));
  return entries.filter((entry) => kept.has(entry));
}

/** Never viewed, or not since the partner was deactivated. */
function isStale(entry: CategoryChannelEntry, settings: ListSettings) {
  const lastView = lastViewOf(entry, settings);
  const deactivatedAt = settings.deactivatedUsers.get(partnerIdOf(entry.channel, settings) ?? '')?.deleteAt ?? 0;
  return isDMorGM(entry.channel) && (lastView === 0 || deactivatedAt > lastView);
}

function lastViewOf({myChannel}: CategoryChannelEntry, {viewTimes}: ListSettings) {
  return Math.max(myChannel.lastViewedAt, viewTimes.get(myChannel.id) ?? 0);
}

function partnerIdOf({type, name}: ChannelModel, {currentUserId}: ListSettings) {
  return type === General.DM_CHANNEL ? getUserIdFromChannelName(currentUserId, name) : undefined;
}

function sortChannels(sorting: CategorySorting, entries: CategoryChannelEntry[]) {
  const activeAt = ({channel, myChannel}: CategoryChannelEntry) => Math.max(myChannel.lastPostAt, channel.createAt);
  switch (sorting) {
    case 'recent':
      return entries.sort((one, other) => activeAt(other) - activeAt(one));
    case 'manual':
      return entries.sort((one, other) => one.sortOrder - other.sortOrder);
    default:
      return entries.sort((one, other) => Number(one.isMuted) - Number(other.isMuted));
  }
}
