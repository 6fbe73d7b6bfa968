import {signedInServer} from '@test/signed_in_server';

import {beginChoice} from '@/managers/choice';
import * as navigation from '@/managers/navigation/navigate';
import {getIntlShape} from '@/utils/intl';

import {doAppFetchForm, doAppLookup, doAppSubmit, handleBindingClick, routeCallReply} from './calls';

const intl = getIntlShape('en');
const submit = {path: '/run'};
const request = {...submit, context: {}};
const unknownType = (type: string) => `App response type not supported. Response type: ${type}.`;
const NO_FORM = 'Response type is `form`, but no valid form was included in the response.';

test.each<[call: typeof doAppSubmit, body: unknown, error: string | undefined]>([
  [doAppSubmit, {}, undefined],
  [doAppSubmit, 'Hello', undefined],
  [doAppSubmit, {type: 'call'}, unknownType('call')],
  [doAppSubmit, {type: 'form', form: {source: submit}}, NO_FORM],
  [doAppSubmit, {type: 'form', form: 'form'}, NO_FORM],
  [doAppSubmit, {type: 'form', form: {submit}}, undefined],
  [doAppSubmit, {type: 'navigate'}, 'Response type is `navigate`, but no url was included in response.'],
  [doAppSubmit, {type: 'error', text: 'Not today'}, 'Not today'],
  [doAppFetchForm, {text: 'Hello'}, unknownType('ok')],
  [doAppLookup, {type: 'form', form: {submit}}, unknownType('form')],
  [doAppLookup, {data: {items: 'none'}}, undefined],
])('%p answered with %j', async (call, body, error) => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(200, 'api/v1/call', {body});
  const result = await call(serverUrl, request, intl);
  expect('error' in result ? result.error.text : undefined).toBe(error);
});

test("an app's own refusal of its user does not end the session", async () => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(401, 'api/v1/call', {message: 'Connect your account first'});
  expect(await doAppSubmit(serverUrl, request, intl)).toEqual({
    error: {type: 'error', text: 'Connect your account first'},
  });
});

test('an answer leads nowhere once the user has chosen something else', async () => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(200, 'api/v1/call', {body: {type: 'navigate', navigate_to_url: 'https://example.com'}});
  const answer = doAppSubmit(serverUrl, request, intl);
  beginChoice();
  expect(await answer).toMatchObject({data: {type: 'ok'}});
});

test('a form that is there already needs no request', async () => {
  const {serverUrl, server} = await signedInServer();
  expect(await handleBindingClick(serverUrl, {form: {submit}}, {}, intl)).toEqual({
    data: {type: 'form', form: {submit}},
  });
  expect(server.requests).toEqual([]);
});

test('a form that comes late does not open over another server, which would get its answers', async () => {
  const open = jest.spyOn(navigation, 'navigateToScreen').mockReturnValue();
  const left = await signedInServer();
  const shown = await signedInServer();
  for (const {serverUrl} of [left, shown]) {
    await routeCallReply(serverUrl, {type: 'form', form: {title: serverUrl, submit}}, {}, intl);
  }
  expect(open.mock.calls).toEqual([['apps_form', expect.objectContaining({form: {title: shown.serverUrl, submit}})]]);
});
