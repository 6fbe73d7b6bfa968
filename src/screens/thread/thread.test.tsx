import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {NavigationStore} from '@/managers/navigation/store';
import {getCurrentThreadId, getOpenThreadIds, setCurrentThreadId} from '@/managers/reading';
import {openComposers} from '@/managers/snack_bar';
import {events} from '@/platform/events';
import {testDevice} from '@/platform/testing';

import {Thread} from '.';

/** Open threads. Each but the first was opened by a link in the one before. */
function threads(...rootIds: string[]) {
  const routes = rootIds.map((key) => ({name: Screens.THREAD, key}));
  const state = {type: 'stack', index: routes.length - 1, routes};
  testDevice.router.setState(state);
  NavigationStore.updateFromNavigationState(state);
  return (
    <>
      {rootIds.map((rootId) => (
        <Thread key={rootId} rootId={rootId} />
      ))}
    </>
  );
}

const fields = () => screen.getAllByTestId('thread.post_draft.post.input');
const texts = () => fields().map(({props}) => props.value);

test('a reply waits untouched while another thread lies above its own, which is then the current one until it is left', async () => {
  const posts = ['first', 'second'].map((id) => aPost({id, channel_id: 'channel', user_id: 'other'}));
  const signedIn = await signedInServer({posts});
  renderInApp(threads('first'), signedIn);
  await waitFor(() => expect(fields()).toHaveLength(1));
  fireEvent.changeText(fields()[0], 'Half a');

  await act(async () => screen.rerender(threads('first', 'second')));
  await waitFor(() => expect(fields()).toHaveLength(2));
  expect(getOpenThreadIds()).toEqual(['first', 'second']);
  act(() => events.emit(Events.SEND_TO_POST_DRAFT, {location: Screens.THREAD, text: '@bob'}));
  await waitFor(() => expect(texts()).toEqual(['Half a', '@bob ']));
  await act(async () => testDevice.keyboard.press('enter'));
  await waitFor(() => expect(texts()).toEqual(['Half a', '']));

  await act(async () => screen.rerender(threads('first')));
  expect(getCurrentThreadId()).toBe('first');
  // A notice would else stand on this thread's text field.
  expect([...openComposers]).toEqual([expect.objectContaining({location: Screens.THREAD})]);

  // As a notice of the first thread does.
  act(() => setCurrentThreadId('first'));
  await act(async () => screen.rerender(threads()));
  expect(getCurrentThreadId()).toBe('');
});
