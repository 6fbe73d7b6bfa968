import {eventually} from '@test/eventually';

import {Phone, startServer} from './kit';

const FIELD = 'channel.post_draft.post.input';

test('letters that a busy phone adds to a message that was just sent begin the next one', async () => {
  const server = await startServer();
  const phone = new Phone();
  await phone.signIn(server, 'alice');
  await phone.call('openChannel', 'channel');
  await phone.enter(FIELD, 'Hello');
  await phone.press('Send');
  const text = () => phone.app.views.find(({props}) => props.testID === FIELD).at(-1)?.props.text;
  await eventually(() => expect(text()).toBe(''));
  await phone.enter(FIELD, 'Hello?');
  await phone.enter(FIELD, 'Hello??');
  await eventually(() => expect(text()).toBe('??'));
  await phone.press('Send');
  const sent = () => server.state.postsInChannel.of('channel').map(({message}) => message);
  await eventually(() => expect(sent()).toEqual(['Hello', '??']));
});

test('what a suggestion has put in can be shortened at once', async () => {
  const server = await startServer();
  const phone = new Phone();
  await phone.signIn(server, 'alice');
  await phone.call('openChannel', 'channel');
  await phone.enter(FIELD, '@her');
  await phone.press('autocomplete.special_mention_item.here');
  const text = () => phone.app.views.find(({props}) => props.testID === FIELD).at(-1)?.props.text;
  await eventually(() => expect(text()).toBe('@here '));
  await phone.enter(FIELD, '@here');
  await phone.enter(FIELD, '@here,');
  await eventually(() => expect(text()).toBe('@here,'));
});
