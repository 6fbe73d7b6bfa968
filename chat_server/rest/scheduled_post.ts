/*
 * Lists, creates, updates and deletes the caller's scheduled posts. Creating and updating share
 * `save`, which builds the record from the body, while updating and deleting first go through
 * ownPost, which refuses a post of another user. Each change ends in `announce`, which sends the
 * event along with the connection id of the request and returns the post as the answer.
 */
import type {RawScheduledPost, ScheduledPostsOfTeam} from '@/types/scheduled_post';

import {forbidden, invalid} from '../http/errors';
import {created} from '../http/reply';
import {connectionIdOf} from '../http/request';
import {type Context, route} from '../http/router';
import {permittedTeam} from '../state/access';
import type {EventName} from '../state/events';
import {newId} from '../state/ids';
import {announceScheduledPost} from '../state/scheduled_post';
import {readMessage, readPriority} from './post';

export const scheduledPostRoutes = [
  route('GET /posts/scheduled/team/:teamId', (context): ScheduledPostsOfTeam => {
    const {state, me, params, query} = context;
    // Called with a team's id, and with '' for conversations, whose channels belong to no team.
    const inTeam = (teamId: string) =>
      state.scheduledPosts
        .all()
        .filter((post) => post.user_id === me.id && state.channels.require(post.channel_id).team_id === teamId);
    return {
      [params.teamId]: inTeam(permittedTeam(context, params.teamId).id),
      ...(query.flag('includeDirectChannels') && {directChannels: inTeam('')}),
    };
  }),
  route('POST /posts/schedule', (context) =>
    created(
      announce(context, 'scheduled_post_created', save(context, {id: newId(), create_at: context.state.clock.now()})),
    ),
  ),
  route('PUT /posts/schedule/:id', (context) =>
    announce(context, 'scheduled_post_updated', save(context, ownPost(context))),
  ),
  route('DELETE /posts/schedule/:id', (context) => {
    // Fetched before the deletion because the event and the answer still carry the post.
    const post = ownPost(context);
    context.state.scheduledPosts.delete(post.id);
    return announce(context, 'scheduled_post_deleted', post);
  }),
];

/**
 * Only the id and the creation time come from the caller: new ones for a new post, the stored ones
 * for an update. The rest is built anew, so an update has to send the whole message and not just
 * what changed.
 */
function save(context: Context, {id, create_at}: {id: string; create_at: number}): RawScheduledPost {
  const {state, body} = context;
  const message = readMessage(context);
  const scheduled_at = body.field('scheduled_at').number();
  // The present moment itself is refused too. Throwing here, before the save, leaves a stored post
  // as it was.
  if (scheduled_at <= Date.now()) {
    throw invalid('scheduled_at');
  }
  // The message is spread first so that the fields below win. An update also puts processed_at and
  // error_code back to their starting values.
  return state.scheduledPosts.save({
    ...message,
    id,
    create_at,
    update_at: state.clock.now(),
    scheduled_at,
    processed_at: 0,
    error_code: '',
    priority: readPriority(body.field('priority')),
    metadata: {files: state.files.pick(message.file_ids).map((file) => file.info)},
  });
}

function ownPost({state, me, params}: Context<'id'>): RawScheduledPost {
  const post = state.scheduledPosts.require(params.id);
  if (post.user_id !== me.id) {
    throw forbidden();
  }
  return post;
}

function announce({state, request}: Context, name: EventName, post: RawScheduledPost): RawScheduledPost {
  announceScheduledPost(state, name, post, connectionIdOf(request));
  return post;
}
