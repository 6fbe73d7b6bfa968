import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen, waitFor} from '@testing-library/react-native';

import {BottomSheet} from '@/components/bottom_sheet/bottom_sheet';
import {Screens} from '@/constants/screens';

import {ChannelSummarySheet} from './channel_summary_sheet';
import {rangeOfDays} from './day_range';

const PREFIX = 'agents.channel_summary';

test.each([
  ['', 'option.unreads', {unreads_only: true}],
  [' who decides? ', 'option.7d', {days: 7, prompt: 'who decides?'}],
  [' who decides? ', 'prompt_submit', {prompt: 'who decides?'}],
])('with the prompt "%s", a press on %s asks for %j', async (prompt, control, options) => {
  const app = await signedInServer({prepare: (server) => void server.addAgent({username: 'a i/bot'})});
  const {server} = app;
  server.answerWith(200, '/analyze', {body: {postid: 'answer'}});
  const sheet = <ChannelSummarySheet channelId='channel' />;
  renderInApp(<BottomSheet screen={Screens.GENERIC_BOTTOM_SHEET} renderContent={() => sheet} />, app);
  await screen.findByText('Assistant');
  fireEvent.changeText(screen.getByTestId(`${PREFIX}.prompt_input`), prompt);
  fireEvent.press(screen.getByTestId(`${PREFIX}.${control}`));

  const request = await waitFor(() => {
    const found = server.received.find(({path}) => path.endsWith('/channel/channel/analyze'));
    expect(found).toBeDefined();
    return found;
  });
  expect(request?.body).toEqual({analysis_type: 'summarize_channel', ...options});
});

test('days are those of the calendar that the user saw', () => {
  const evening = new Date(2026, 1, 3, 23, 30);
  expect(rangeOfDays(evening, evening)).toEqual({since: '2026-02-03T00:00:00.000Z', until: '2026-02-03T23:59:59.000Z'});
});
