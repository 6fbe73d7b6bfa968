import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen, waitFor} from '@testing-library/react-native';
import {Text} from 'react-native';

import {queryAllCustomEmojis} from '@/database/queries/custom_emoji';

import {useCustomEmojiPages} from './use_custom_pages';

function ListEnd({storedCount}: {storedCount: number}) {
  const {isLoading, loadMore} = useCustomEmojiPages(storedCount);
  return <Text onPress={loadMore}>{isLoading ? 'loading' : 'end'}</Text>;
}

test.each([
  {name: 'goes on until a page is empty', onServer: 100, storedCount: 0, pages: ['0', '1', '2']},
  {name: 'comes back for the pages that it passed over', onServer: 50, storedCount: 1, pages: ['1', '0']},
  {name: 'asks again for a page that failed', onServer: 50, storedCount: 0, failsOnce: true, pages: ['0', '0', '1']},
])('paging through custom emoji $name', async ({onServer, storedCount, failsOnce, pages}) => {
  const app = await signedInServer({
    prepare: (server) => Array.from({length: onServer}, (_, number) => server.addEmoji(`own_${number}`)),
  });
  if (failsOnce) {
    app.server.answerWith(403, 'GET', {times: 1});
  }
  renderInApp(<ListEnd storedCount={storedCount} />, app);
  for (let reached = 0; reached < 5; reached++) {
    fireEvent.press(screen.getByText('end'));
    await waitFor(() => screen.getByText('end'));
  }
  expect(app.server.received.flatMap(({url}) => /[?&]page=(\d+)/.exec(url)?.[1] ?? [])).toEqual(pages);
  expect(await queryAllCustomEmojis(app.database).fetchCount()).toBe(onServer);
});
