import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {screen} from '@testing-library/react-native';

import {getDateForDateLine, selectOrderedPosts} from '@/utils/post_rows';

import {DateSeparator} from './date_separator';
import {PostConfigProvider, usePostConfig} from './post_config';

const NEW_POST = Object.assign(aPost(), {createAt: Date.now(), deleteAt: 0, userId: 'other', metadata: null});

function DayOfNewPost() {
  const {timezone} = usePostConfig().viewer;
  const line = selectOrderedPosts([NEW_POST], {timezone}).at(-1);
  return line?.type === 'date' ? <DateSeparator date={getDateForDateLine(line.value)} /> : null;
}

// At any time of day, at least one of these two zones has another date than the device.
test.each(['Pacific/Kiritimati', 'Pacific/Pago_Pago'])('a message of this minute is of today in %s', async (zone) => {
  const timezone = {useAutomaticTimezone: 'false', automaticTimezone: '', manualTimezone: zone};
  const app = await signedInServer({
    prepare: ({state}) => void Object.assign(state.users.get('user') ?? {}, {timezone}),
  });
  renderInApp(
    <PostConfigProvider>
      <DayOfNewPost />
    </PostConfigProvider>,
    app,
  );
  expect(await screen.findByText('Today')).toBeOnTheScreen();
});
