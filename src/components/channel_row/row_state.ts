import {combineLatest, of} from 'rxjs';

import {General} from '@/constants/general';
import {useObservedAll} from '@/database/hooks';
import type {DraftModel} from '@/database/models/draft';
import {observeIsMutedSetting, observeMyChannel, queryChannelMembers} from '@/database/queries/channel';
import {observeCount} from '@/database/queries/count';
import {observeDraft} from '@/database/queries/draft';
import {observeChannelPushBadge} from '@/database/queries/push_badge';
import {observeCurrentChannelId, observeCurrentUserId} from '@/database/queries/system';
import {observeTeam} from '@/database/queries/team';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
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
      ...(shouldHighlightState ? observeOwnState(database, {id, type}) : PLAIN),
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

function observeOwnState(database: Database, channel: {id: string; type: string}) {
  const myChannel$ = observeMyChannel(database, channel.id);
  return {
    isUnread: select(myChannel$, (myChannel) => Boolean(myChannel?.isUnread)),
    isMuted: select(combineLatest([myChannel$, observeIsMutedSetting(database, channel.id)]), (all) =>
      all.every(Boolean),
    ),
    hasDraft: select(observeDraft(database, channel.id), holdsSomething),
    mentionsCount: observeChannelPushBadge(database, channel, myChannel$),
  };
}

function holdsSomething(draft?: DraftModel) {
  return Boolean(draft && (draft.message || draft.files.length > 0 || draft.metadata?.priority?.priority !== ''));
}
