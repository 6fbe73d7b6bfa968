/*
 * Opens interactive dialogs and plays the integration that answers them. `openDialog` sends a
 * first form as an event; the submit route then picks the handler in `DIALOGS` by `callback_id`
 * and turns its outcome into a new form, field errors or a closing message. No progress is stored
 * on the server: the step travels in the form's `state` and comes back with the next submission.
 * Selects with a dynamic source get their options from the lookup route.
 */
import type {DialogElement, InteractiveDialog} from '@/types/integration';

import {found} from '../http/errors';
import type {Input} from '../http/input';
import {type Context, route} from '../http/router';
import {readableChannel} from '../state/access';
import {publish} from '../state/events';
import {sendEphemeralPost} from '../state/post';
import {matchesTerm} from '../state/words';

/** What an integration receives: the values of all steps so far, and the name of the current step. */
type Submission = {values: Input; step: string; isCancelled: boolean; isRefresh: boolean};

/** `text` goes to the sender alone, and the dialog closes. */
type Outcome = {text: string} | {error?: string; errors: Record<string, string>} | {form: InteractiveDialog};

/**
 * `toOption` lower-cases these into option values, so `commentStep` has to compare with
 * “messages”, not “Messages”.
 */
const TOPICS = ['Calls', 'Files', 'Messages', 'Notifications', 'Search'];
const GROUPS = ['Everybody', 'Friends of the house', 'Ha Noi office', 'Support'];
const MIN_COMMENT_LENGTH = 5;
/**
 * Sent as `state` of the second feedback form and returned as `step`, which is how `takeFeedback`
 * tells the two forms apart.
 */
const LAST_STEP = 'contact';

/**
 * The keys must equal the `data_source_url` of the selects that use them, since the lookup route
 * searches by that text.
 */
const SEARCHES: Record<string, string[]> = {
  '/groups': GROUPS,
  '/screens': ['Channel', 'Channel list', 'Settings', 'Sign-in', 'Thread'],
};

/**
 * `open` builds the first form without input; `submit` handles every later message for that form,
 * refreshes and cancellations included.
 */
const DIALOGS: Record<string, {open: () => InteractiveDialog; submit: (submission: Submission) => Outcome}> = {
  feedback: {open: () => commentStep(), submit: takeFeedback},
  release: {open: releaseStep, submit: takeRelease},
};

/** A real server passes these on to whoever opened the dialog; here the server answers for them. */
export const dialogRoutes = [
  route('POST /actions/dialogs/submit', (context) => {
    const {state, me, body} = context;
    // Checked before the handler runs, so nothing is submitted for a channel the sender may not
    // read.
    const channel = readableChannel(context, body.field('channel_id').text());
    const outcome = found(DIALOGS[body.field('callback_id').text()], 'dialog').submit({
      values: body.field('submission'),
      step: body.field('state').text(''),
      isCancelled: body.field('cancelled').flag(),
      isRefresh: body.field('type').text('') === 'refresh',
    });
    // Only a final outcome has `text`. Errors and follow-up forms go back as they are, and the
    // dialog stays open.
    if (!('text' in outcome)) {
      return outcome;
    }
    sendEphemeralPost(state, {channel_id: channel.id, user_id: me.id, message: outcome.text});
    return {};
  }),

  route('POST /actions/dialogs/lookup', ({body}) => ({
    items: found(SEARCHES[body.field('url').text()], 'list')
      .filter((text) => matchesTerm(body.field('submission').field('query').text(''), text))
      .map(toOption),
  })),
];

/** The dialog is sent after the answer to a command or button. The client matches them by `triggerId`. */
export function openDialog({state, me}: Context, triggerId: string, name: keyof typeof DIALOGS): void {
  // The spread comes last, so a form's own `callback_id` wins. Both forms carry the name they have
  // in `DIALOGS`, which the submit route needs.
  const dialog = {callback_id: name, ...DIALOGS[name].open()};
  const request = {trigger_id: triggerId, url: `${state.config.SiteURL}/${name}`, dialog};
  // The request travels as a JSON string inside the event, and the event is addressed to the
  // asking user.
  publish(state, 'open_dialog', {dialog: JSON.stringify(request)}, {user_id: me.id});
}

/** The form asks for the screen too if the comment is about messages. */
function commentStep(topic = ''): InteractiveDialog {
  const screen: DialogElement = {
    name: 'screen',
    display_name: 'On which screen?',
    type: 'select',
    data_source: 'dynamic',
    data_source_url: '/screens',
    optional: true,
  };
  return {
    callback_id: 'feedback',
    title: 'Feedback',
    introduction_text: 'It goes to the people who **build** this app.',
    submit_label: 'Next',
    elements: [
      {
        name: 'topic',
        display_name: 'Topic',
        type: 'select',
        options: TOPICS.map(toOption),
        default: topic,
        refresh: true,
      },
      ...(topic === 'messages' ? [screen] : []),
      {name: 'comment', display_name: 'What should we know?', type: 'textarea'},
    ],
  };
}

/**
 * A refresh must be handled first: it comes while the form is still being filled in, and would
 * otherwise fail on a short comment.
 */
function takeFeedback({values, step, isRefresh}: Submission): Outcome {
  if (isRefresh) {
    return {form: commentStep(values.field('topic').text(''))};
  }
  // Values of earlier steps are sent again, so the comment is checked on both steps and is still
  // there for the final message. Trimming first means that “ ok  ” counts as 2 characters, below
  // the 5 needed.
  const comment = values.field('comment').text('').trim();
  if (comment.length < MIN_COMMENT_LENGTH) {
    return {errors: {comment: 'Please say a little more.'}};
  }
  // The first form has no `state`, so `step` is empty and the contact form follows. On its return
  // `step` is “contact” and the code goes on below.
  if (step !== LAST_STEP) {
    return {
      form: {
        callback_id: 'feedback',
        title: 'One last question',
        submit_label: 'Send',
        state: LAST_STEP,
        elements: [
          {name: 'reply', display_name: 'May we write back?', type: 'bool', optional: true},
          {name: 'email', display_name: 'Your address', type: 'text', subtype: 'email', optional: true},
        ],
      },
    };
  }
  const address = values.field('email').text('');
  // The checkbox is compared as text. An address is needed only if a reply is wanted; without the
  // tick an empty one passes.
  if (values.field('reply').text('') === 'true' && !address) {
    return {error: 'We cannot write back yet.', errors: {email: 'Where to?'}};
  }
  return {text: `Thank you for your feedback! We have noted: “${comment}”`};
}

function releaseStep(): InteractiveDialog {
  return {
    callback_id: 'release',
    title: 'Send to testers',
    submit_label: 'Send',
    notify_on_cancel: true,
    elements: [
      {
        name: 'groups',
        display_name: 'To whom?',
        type: 'select',
        data_source: 'dynamic',
        data_source_url: '/groups',
        multiselect: true,
      },
      {
        name: 'time',
        display_name: 'When?',
        help_text: 'Empty, it goes at once.',
        type: 'datetime',
        optional: true,
        min_date: 'today',
        time_interval: 30,
      },
      {name: 'days', display_name: 'For how many days?', type: 'text', subtype: 'number', default: '14'},
    ],
  };
}

/**
 * The release form sets `notify_on_cancel`, so cancelling arrives here as well. It is answered
 * before the fields are read, as they may be unfilled.
 */
function takeRelease({values, isCancelled}: Submission): Outcome {
  if (isCancelled) {
    return {text: 'The build was not sent.'};
  }
  const days = values.field('days').number();
  // With “14” the build is announced for 14 days; “0” or a negative number puts an error at the
  // `days` field and keeps the dialog open.
  return days > 0
    ? {text: `The build goes to: ${values.field('groups').text()}. It runs for ${days} days.`}
    : {errors: {days: 'At least one day.'}};
}

function toOption(text: string) {
  return {text, value: text.toLowerCase()};
}
