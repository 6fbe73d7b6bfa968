import {combineLatest, of} from 'rxjs';

import {General} from '@/constants/general';
import {useObservedAll} from '@/database/hooks';
import {observeMutedChannelIds, observeMyChannel, queryChannelMembers} from '@/database/queries/channel';
import {observeCount} from '@/database/queries/count';
import {observeChannelIdsWithDraft} from '@/database/queries/draft';
import {observeChannelPushBadge} from '@/database/queries/push_badge';
import {observeCurrentChannelId, observeCurrentUserId} from '@/database/queries/system';
import {observeTeam} from '@/database/queries/team';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {isBegun, observeBegunDrafts} from '@/managers/writing';
import {observeChannelsWithCalls} from '@/plugins/calls/state';
import {select} from '@/utils/select';

export type RowFlags = {
  /** Show unread state, mentions, muting and a draft. */
  shouldHighlightState?: boolean;
  /** Mark the current channel, on a tablet. */
  shouldHighlightActive?: boolean;
  showTeamName?: boolean;
};

type Channel = {id: string; type: string; teamId: string};

const PLAIN = {isUnread: of(false), isMuted: of(false), hasDraft: of(false), mentionsCount: of(0)};

/** Observes no more than the flags ask for, and draws again only when a shown value changes. */
export function useRowState({id, type, teamId}: Channel, flags: RowFlags) {
  const {serverUrl, database} = useServer();
  const {shouldHighlightState, shouldHighlightActive, showTeamName} = flags;
  return useObservedAll(
    () => ({
      ...(shouldHighlightState ? observeOwnState(serverUrl, database, {id, type}) : PLAIN),
      currentUserId: observeCurrentUserId(database),
      hasCall: select(observeChannelsWithCalls(serverUrl), (channels) => Boolean(channels[id])),
      isActive: shouldHighlightActive ? select(observeCurrentChannelId(database), (open) => open === id) : of(false),
      membersCount: type === General.GM_CHANNEL ? observeCount(queryChannelMembers(database, id)) : of(0),
      teamDisplayName:
        showTeamName && teamId ? select(observeTeam(database, teamId), (team) => team?.displayName ?? '') : of(''),
    }),
    [serverUrl, database, id, type, teamId, shouldHighlightState, shouldHighlightActive, showTeamName],
  );
}

/** Prefers queries that all rows share: their results are at hand, so a row that the list reuses is drawn only once. */
function observeOwnState(serverUrl: string, database: Database, channel: {id: string; type: string}) {
  const myChannel$ = observeMyChannel(database, channel.id);
  return {
    isUnread: select(myChannel$, (myChannel) => Boolean(myChannel?.isUnread)),
    isMuted: select(
      combineLatest([myChannel$, observeMutedChannelIds(database)]),
      ([myChannel, mutedIds]) => Boolean(myChannel) && mutedIds.has(channel.id),
    ),
    hasDraft: select(
      combineLatest([observeChannelIdsWithDraft(database), observeBegunDrafts(serverUrl)]),
      ([channelIds, begun]) => channelIds.has(channel.id) && !isBegun({channelId: channel.id, rootId: ''}, begun),
    ),
    mentionsCount: observeChannelPushBadge(database, channel, myChannel$),
  };
}
