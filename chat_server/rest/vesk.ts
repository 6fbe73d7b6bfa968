/*
 * Answers a badge refresh with a fixed status, and lists the news channels with the asker's right
 * to post.
 */
import {route} from '../http/router';
import {can} from '../state/access';

export const veskRoutes = [
  route('POST /api/v1/badge_count/refresh', () => ({status: 'OK'})),
  route('GET /api/v1/readonly-channels', (context) => ({
    channel_names: [...context.state.newsChannels],
    can_post: can(context, 'manage_system'),
  })),
];
