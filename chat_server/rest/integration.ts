import {OK} from '../http/reply';
import {route} from '../http/router';
import {readablePost} from '../state/access';
import {newId} from '../state/ids';
import {sendEphemeralPost} from '../state/post';
import {openDialog} from './dialog';

/** A real server passes these on to whoever made the button; here the server answers for them. */
export const integrationRoutes = [
  route('POST /posts/:postId/actions/:actionId', (context) => {
    const {state, me, params, body} = context;
    const {channel_id, root_id} = readablePost(context, params.postId);
    const triggerId = newId();
    if (params.actionId === 'promote') {
      openDialog(context, triggerId, 'release');
    } else {
      const choice = body.field('selected_option').text('') || params.actionId;
      sendEphemeralPost(state, {channel_id, root_id, user_id: me.id, message: `You chose **${choice}**.`});
    }
    return {...OK, trigger_id: triggerId};
  }),
];
