/*
 * Arranges channels that are already loaded, without touching the database. `makeChannelsMap`
 * gives the lookup by id that `filterAndSortMyChannels` needs to get from memberships to channels.
 */
import type {ChannelModel} from '@/database/models/channel';
import type {MyChannelModel} from '@/database/models/my_channel';
import type {ChannelNotifyProps} from '@/types/channel';
import {isPresent} from '@/utils/type_tests';

import {isMuted} from './channel';

/**
 * If two channels share an id, the later one stays.
 */
export function makeChannelsMap<Channel extends {id: string}>(channels: readonly Channel[]): Map<string, Channel> {
  return new Map(channels.map((channel) => [channel.id, channel]));
}

/** The unread section: channels with mentions, then other unread ones, then muted ones with mentions. */
export function filterAndSortMyChannels([myChannels, channels, notifyProps]: [
  readonly MyChannelModel[],
  ReadonlyMap<string, ChannelModel>,
  ReadonlyMap<string, ChannelNotifyProps>,
]): ChannelModel[] {
  // A membership without an entry in `notifyProps` counts as not muted.
  const muted = myChannels.filter(({id}) => isMuted(notifyProps.get(id)));
  const audible = myChannels.filter(({id}) => !isMuted(notifyProps.get(id)));
  // Within each group the order of the input stays. Given muted A with 1 mention, unread B without
  // mentions and C with 2, the result is C, B, A. A muted channel that is unread without a mention
  // is left out, as is a membership whose channel is not in the map.
  return [
    ...audible.filter(({mentionsCount}) => mentionsCount > 0),
    ...audible.filter(({mentionsCount, isUnread}) => mentionsCount <= 0 && isUnread),
    ...muted.filter(({mentionsCount}) => mentionsCount > 0),
  ]
    .map(({id}) => channels.get(id))
    .filter(isPresent);
}

/** Keeps the conversations, and the channels of the given teams. */
export function removeChannelsFromArchivedTeams(channels: readonly ChannelModel[], teamIds: ReadonlySet<string>) {
  return channels.filter(({teamId}) => !teamId || teamIds.has(teamId));
}
