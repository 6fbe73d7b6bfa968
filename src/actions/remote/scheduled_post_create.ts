import {type ActionResult, localAction, orThrow, remoteAction} from '@/actions/frame';
import type {DraftPlace} from '@/actions/local/draft_change';
import {getDraftText, takeOutOfDraft, type UnsentMessage} from '@/actions/local/draft_text';
import {connectionIdOf} from '@/client/websocket/registry';
import {SCHEDULED_POSTS} from '@/constants/action_type';
import {SECOND} from '@/constants/durations';
import {getDraft} from '@/database/queries/draft';
import {getCurrentTeamId, getCurrentUserId} from '@/database/queries/system';
import type {DraftInDoubt} from '@/database/queries/system_value';
import type {Database} from '@/database/records/database';
import {synchroniseAgain} from '@/managers/websocket/resync';
import type {RawScheduledPost} from '@/types/scheduled_post';
import {logError} from '@/utils/log';
import {withMark} from '@/utils/promises';
import {serverNow} from '@/utils/server_time';

import {fetchScheduledPosts, updateScheduledPost} from './scheduled_post';
import {contentOf, findMade, getDoubts, noteDoubt, placeOfDraft, scheduling} from './scheduled_post_doubts';

export function createScheduledPost(serverUrl: string, post: Partial<RawScheduledPost>) {
  return remoteAction(
    'createScheduledPost',
    serverUrl,
    async ({client, operator}) => {
      const response = await client.createScheduledPost(post, connectionIdOf(serverUrl));
      // The server has the post, also when this device is full. The list then shows it after the next synchronisation.
      await operator
        .handleScheduledPosts({
          actionType: SCHEDULED_POSTS.CREATE_OR_UPDATED_SCHEDULED_POST,
          scheduledPosts: [response],
          prepareRecordsOnly: false,
        })
        .catch((error: unknown) => {
          logError('Storing a scheduled post failed', error);
          synchroniseAgain(serverUrl);
        });
      return {};
    },
    {log: logError, hasNoEcho: true},
  );
}

/**
 * Schedules a draft, and removes it once the server has the post. If no answer comes, only a synchronisation can tell
 * that.
 */
export async function scheduleDraft(place: DraftPlace, post: Partial<RawScheduledPost>, draft: UnsentMessage) {
  const channelIds = scheduling.get(place.serverUrl);
  // Stores what has just been typed.
  await getDraftText(place);
  return withMark(
    () => channelIds.add(place.channelId),
    () => channelIds.delete(place.channelId),
    () => scheduleStoredDraft(place, post, draft),
  );
}

function scheduleStoredDraft(place: DraftPlace, post: Partial<RawScheduledPost>, draft: UnsentMessage) {
  const {serverUrl, channelId, rootId} = place;
  return localAction('scheduleDraft', serverUrl, async ({database}): Promise<ActionResult> => {
    const id = contentOf(post);
    const draftId = (await getDraft(database, channelId, rootId))?.id;
    const doubts = await getDoubts(serverUrl, database);
    // The draft may have been changed since. On a full device it has no id.
    const isEarlier = ({id: content, draftId: earlierId = draftId, post: {channel_id, root_id = ''}}: DraftInDoubt) =>
      content === id || (earlierId === draftId && channel_id === channelId && root_id === rootId);
    const earlier = await findEarlierAttempt(serverUrl, database, [...doubts.values()].filter(isEarlier));
    // The server has made a post of that attempt. It is moved, and gets the present text.
    const moved = earlier && {...earlier.made.toApi(await getCurrentUserId(database)), ...post};
    // Our estimate of the server's time can be a second ahead.
    const askedAt = earlier?.doubt.askedAt ?? serverNow(serverUrl) - SECOND;
    const ofSameText = moved && doubts.get(id);
    const doubt = {...(ofSameText ?? {id, post, draft, draftId, askedAt}), isTold: false};

    const noted = await noteDoubt(serverUrl, id, doubt);
    // The next start would know only of the failure, and delete the post as soon as its draft has gone.
    const wouldBeDeleted = 'error' in noted && earlier?.doubt.isTold;
    const send = () =>
      moved ? updateScheduledPost(serverUrl, moved, moved.scheduled_at) : createScheduledPost(serverUrl, post);
    const result = wouldBeDeleted ? noted : await send();

    // An event may have brought the new post while its answer was lost.
    const hasArrived = !('error' in result) || (!moved && (await findMade(database, doubt)));
    if (!hasArrived) {
      await noteDoubt(serverUrl, id, {...doubt, isTold: true});
      return result;
    }
    // On a full device, the draft is removed later.
    const takenOut = await takeOutOfDraft(await placeOfDraft(database, place, draftId), draft);
    if (!('error' in takenOut)) {
      await noteDoubt(serverUrl, id);
      await noteDoubt(serverUrl, earlier?.doubt.id ?? id);
    }
    return {};
  });
}

async function findEarlierAttempt(serverUrl: string, database: Database, doubts: readonly DraftInDoubt[]) {
  if (doubts.length > 0) {
    orThrow(await fetchScheduledPosts(serverUrl, await getCurrentTeamId(database), {includeDirectChannelPosts: true}));
  }
  for (const doubt of doubts) {
    const made = await findMade(database, doubt);
    if (made) {
      return {doubt, made};
    }
  }
  return undefined;
}
