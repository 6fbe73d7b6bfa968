/*
 * Runs dialog steps against a signed-in test server and checks both the answer a step gives and
 * the submission that reached the server. `open` makes the first step, and `nextOf` takes the
 * following one out of an answer, so a test can walk through several steps as a user would. The
 * last test leaves the server out and checks how `readDialog` cleans up what an integration has
 * sent.
 */
import {signedInServer} from '@test/signed_in_server';

import type {InteractiveDialog} from '@/types/integration';
import {getIntlShape} from '@/utils/intl';

import {readDialog} from '../dialog_records';
import {dialogStep} from './dialog_step';
import type {FormStep} from './step';

const intl = getIntlShape('en');

async function open(dialog: InteractiveDialog) {
  const {serverUrl, server} = await signedInServer({currentChannelId: 'channel'});
  const step = dialogStep({trigger_id: 't', url: 'http://feedback', dialog}, {serverUrl, intl, channelId: 'channel'});
  // A function, because the last request changes as the test goes on. It gives undefined before
  // the first request and for one without a body.
  const sent = () => (server.received.at(-1)?.body as {submission?: unknown} | undefined)?.submission;
  return {server, step, sent};
}

function nextOf(answer: object): FormStep {
  // Checked first, so that a refusal fails here with its content and not later at a missing form.
  expect(answer).toHaveProperty('next');
  return (answer as {next: FormStep}).next;
}

test('each step is sent with those before it, also after a refusal', async () => {
  const {server, step, sent} = await open({
    callback_id: 'feedback',
    elements: [
      {name: 'topic', type: 'select'},
      {name: 'comment', type: 'textarea'},
    ],
  });
  const topic = {label: 'Messages', value: 'messages'};
  // After this refusal the same `step` is used again, which shows that a refusal leaves it as it
  // was.
  expect(await step.submit({topic, comment: 'Hm'})).toMatchObject({
    refusal: {data: {errors: {comment: expect.any(String)}}},
  });

  // The chosen option goes in as an object and leaves as its bare value, `'messages'`.
  const refreshed = nextOf(await step.refresh({name: 'topic'}, {topic, comment: 'Quick!'}));
  expect(sent()).toEqual({topic: 'messages', comment: 'Quick!', selected_field: 'topic'});
  // What was entered before the refresh is filled in again under the same names. `screen` is new,
  // so it has no value yet.
  expect(refreshed.form.fields?.map(({name, value}) => [name, value])).toEqual([
    ['topic', 'messages'],
    ['screen', undefined],
    ['comment', 'Quick!'],
  ]);
  expect(await refreshed.lookUp({name: 'screen'}, {}, '')).toMatchObject({
    items: expect.arrayContaining([{label: 'Thread', value: 'thread'}]),
  });

  server.answerWith(500, '/dialogs/lookup', {message: 'Closed', times: 1});
  expect(await refreshed.lookUp({name: 'screen'}, {}, '')).toEqual({refusal: {text: 'Closed'}});

  // `refreshed` already has earlier values, so from here on submissions consist of texts: `reply:
  // true` is expected as `'true'`, and the empty `email` stays in.
  const last = nextOf(await refreshed.submit({topic: 'messages', comment: 'Quick!'}));
  const all = {topic: 'messages', comment: 'Quick!', reply: 'true', email: ''};
  expect(await last.submit({reply: true, email: ''})).toMatchObject({refusal: {text: 'We cannot write back yet.'}});
  expect(sent()).toEqual(all);
  expect(await last.submit({reply: true, email: 'a@b'})).toHaveProperty('finish');
  expect(sent()).toEqual({...all, email: 'a@b'});
});

test('a dialog that cannot be sent says why', async () => {
  const {server, step} = await open({elements: [{name: 'a', type: 'text'}]});
  // The failure has no message of its own and is limited to one request; the dropped connection
  // below must give a different text.
  server.answerWith(500, '/dialogs/submit', {times: 1});
  expect(await step.submit({a: '1'})).toEqual({refusal: {text: 'Submission failed'}});
  server.drop('/dialogs/submit');
  expect(await step.submit({a: '1'})).toMatchObject({refusal: {text: /^Submission failed due to network error/}});
});

test('values go out as the types of their elements', async () => {
  const elements = [
    ...['none', 'count', 'words'].map((name) => ({name, type: 'text', subtype: 'number'})),
    {name: 'many', type: 'select', multiselect: true},
    {name: 'flag', type: 'bool'},
  ];
  const {step, sent} = await open({elements});
  // `none` is left out because an empty number has no value, and `other` because no element has
  // that name. The option with an empty value disappears between `a` and `b`, while `flag` is sent
  // although it is false.
  await step.submit({
    none: '',
    count: '12',
    words: '12a',
    many: [{value: 'a'}, {value: ''}, {value: 'b'}],
    flag: false,
    other: 'x',
  });
  expect(sent()).toEqual({count: 12, words: '12a', many: 'a,b', flag: false});
});

// An `errors` object refuses even when it is empty, and entries in it that aren't texts are
// dropped. An empty `error`, null, or a `form` that is no object counts as absent, so the dialog
// finishes. A following form with an empty title takes over the title of the dialog before it.
test.each<[unknown, object]>([
  [{errors: {}}, {refusal: {text: 'Submission failed with validation errors', data: {errors: {}}}}],
  [{error: 'No.', errors: {a: 1, b: 'B'}}, {refusal: {text: 'No.', data: {errors: {b: 'B'}}}}],
  [{error: '', errors: null, form: null}, {finish: expect.any(Function)}],
  [{form: 'later'}, {finish: expect.any(Function)}],
  [['?'], {finish: expect.any(Function)}],
  [{form: {title: ''}}, {next: expect.objectContaining({form: expect.objectContaining({title: 'Feedback'})})}],
])('the reply %j leads to %j', async (body, expected) => {
  const {server, step} = await open({title: 'Feedback', elements: [{name: 'a', type: 'text'}]});
  server.answerWith(200, 'POST', {body});
  expect(await step.submit({a: '1'})).toEqual(expected);
});

test('a dialog keeps what can be shown of it', () => {
  // Three elements fall out for not being records or for lacking a name, and the last because its
  // name is already taken. In the remaining one, an option without a value takes its text as the
  // value, an option without text is dropped, and a length given as text is ignored.
  const elements = [
    null,
    1,
    {type: 'text'},
    {name: 'a', type: 'select', options: [{text: 'A'}, {value: 2}, null], min_length: '3'},
    {name: 'a', type: 'bool'},
  ];
  expect(readDialog({title: 5, elements})).toEqual({
    elements: [{name: 'a', type: 'select', options: [{text: 'A', value: 'A'}]}],
  });
  expect(readDialog({elements: {}})).toEqual({elements: []});
  expect(readDialog('dialog')).toBeUndefined();
});
