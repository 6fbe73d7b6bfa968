import {answerAlert} from '@test/alerts';
import {pressHeaderButton} from '@test/header_button';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen, waitFor} from '@testing-library/react-native';

import {CreateOrEditChannel} from '.';

test('a channel that is to be private is so from the start', async () => {
  const signedIn = await signedInServer();
  renderInApp(<CreateOrEditChannel />, signedIn);
  fireEvent.changeText(await screen.findByTestId('channel_info_form.display_name.input'), 'Salaries');
  fireEvent.press(screen.getByTestId('channel_info_form.make_private.row', {includeHiddenElements: true}));
  pressHeaderButton();
  const {body} = await signedIn.server.waitForRequest('POST /api/v4/channels');
  expect(body).toMatchObject({display_name: 'Salaries', type: 'P'});
});

test('a channel that is refused after its form was left can be sent again', async () => {
  const signedIn = await signedInServer();
  const {server} = signedIn;
  server.answerWith(403, 'POST /api/v4/channels', {times: 1});
  renderInApp(<CreateOrEditChannel />, signedIn);
  fireEvent.changeText(await screen.findByTestId('channel_info_form.display_name.input'), 'Roses');
  pressHeaderButton();
  screen.unmount();
  await answerAlert('Try Again');
  await waitFor(() => expect(server.state.channels.all().map((channel) => channel.display_name)).toContain('Roses'));
});

test('a form that opens while the channel is being saved starts from what is saved', async () => {
  const signedIn = await signedInServer();
  const {server} = signedIn;
  const release = server.stall('/patch', {times: 1});
  const change = async (field: string, text: string) => {
    renderInApp(<CreateOrEditChannel channelId='channel' />, signedIn);
    fireEvent.changeText(await screen.findByTestId(`channel_info_form.${field}.input`), text);
    pressHeaderButton();
    screen.unmount();
  };
  await change('header', 'Water at noon');
  await change('purpose', 'Roses');
  // The app gets no event about this change.
  const channel = Object.assign(server.state.channels.get('channel') ?? {}, {display_name: 'Garden'});
  release();
  await waitFor(() =>
    expect(channel).toMatchObject({display_name: 'Garden', header: 'Water at noon', purpose: 'Roses'}),
  );
});
