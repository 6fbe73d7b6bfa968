import {type ActionResult, localAction} from '@/actions/frame';
import type {ScheduledPostsActionType} from '@/constants/action_type';
import type {ScheduledPostModel} from '@/database/models/scheduled_post';
import type {RawScheduledPost} from '@/types/scheduled_post';

type Result = Promise<ActionResult<{models: ScheduledPostModel[]}>>;

export async function scheduledPostsAction(
  serverUrl: string,
  actionType: ScheduledPostsActionType,
  scheduledPosts: readonly RawScheduledPost[],
): Result {
  if (scheduledPosts.length === 0) {
    return {models: []};
  }
  return localAction('scheduledPostsAction', serverUrl, async ({operator}) => ({
    models: await operator.handleScheduledPosts({actionType, scheduledPosts, prepareRecordsOnly: false}),
  }));
}
