import {route} from '../http/router';
import {can, channelsOf} from '../state/access';
import {isLive} from '../state/collections';
import {requireMember} from '../state/unread';

export const veskRoutes = [
  route('GET /api/v1/badge_count', ({state, me}) => ({
    count: channelsOf(state, me.id)
      .filter(isLive)
      .map((channel) => requireMember(state, channel.id, me.id))
      .filter((member) => member.notify_props.mark_unread !== 'mention')
      .reduce((sum, member) => sum + member.mention_count, 0),
  })),
  // The count is worked out at each request, so none can be stale.
  route('POST /api/v1/badge_count/refresh', () => ({status: 'OK'})),
  route('GET /api/v1/readonly-channels', (context) => ({
    channel_names: [...context.state.newsChannels],
    can_post: can(context, 'manage_system'),
  })),
];
