import {OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {readableChannel, readablePost} from '../state/access';
import {publish} from '../state/events';
import {newId} from '../state/ids';
import {sendEphemeralPost} from '../state/post';
import {matchesTerm} from '../state/words';

const TOPICS = ['Calls', 'Files', 'Messages', 'Notifications', 'Search'].map((text) => ({
  text,
  value: text.toLowerCase(),
}));
const MIN_COMMENT_LENGTH = 5;

/** A real server passes these on to whoever made the button or dialog; here the server answers for them. */
export const integrationRoutes = [
  route('POST /posts/:postId/actions/:actionId', (context) => {
    const {state, me, params, body} = context;
    const {channel_id, root_id} = readablePost(context, params.postId);
    const choice = body.field('selected_option').text('') || params.actionId;
    sendEphemeralPost(state, {channel_id, root_id, user_id: me.id, message: `You chose **${choice}**.`});
    return {...OK, trigger_id: newId()};
  }),

  route('POST /actions/dialogs/submit', (context) => {
    const {state, me, body} = context;
    const channel = readableChannel(context, body.field('channel_id').text());
    if (body.field('cancelled').flag()) {
      return {};
    }
    if (body.field('submission').field('comment').text('').trim().length < MIN_COMMENT_LENGTH) {
      return {errors: {comment: 'Please say a little more.'}};
    }
    sendEphemeralPost(state, {channel_id: channel.id, user_id: me.id, message: 'Thank you for your feedback!'});
    return {};
  }),

  route('POST /actions/dialogs/lookup', ({body}) => ({
    items: TOPICS.filter(({text}) => matchesTerm(body.field('submission').field('query').text(''), text)),
  })),
];

export function openFeedbackDialog({state, me}: Context, triggerId: string): void {
  const dialog = {
    callback_id: 'feedback',
    title: 'Feedback',
    submit_label: 'Send',
    elements: [
      {name: 'topic', display_name: 'Topic', type: 'select', options: TOPICS},
      {name: 'comment', display_name: 'What should we know?', type: 'textarea'},
    ],
  };
  const request = {trigger_id: triggerId, url: `${state.config.SiteURL}/feedback`, dialog};
  publish(state, 'open_dialog', {dialog: JSON.stringify(request)}, {user_id: me.id});
}
