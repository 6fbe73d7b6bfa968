import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, waitFor} from '@testing-library/react-native';

import {removeMemberFromChannel} from '@/actions/remote/channel_member';
import {Events} from '@/constants/events';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {events} from '@/platform/events';

import {useMembers} from './use_members';

const NAMES = Array.from({length: PER_PAGE_DEFAULT + 5}, (_, i) => `member${100 + i}`);

test('neither a removal nor a page that did not come leaves a member out', async () => {
  const signedIn = await signedInServer({
    prepare(server) {
      NAMES.forEach((username) => server.addUser({id: username, username}));
      server.addChannel({id: 'crowd', name: 'crowd', members: ['alice', ...NAMES]});
    },
  });
  let list: ReturnType<typeof useMembers> | undefined;
  function Members() {
    list = useMembers('crowd', '');
    return null;
  }
  renderInApp(<Members />, signedIn);
  await waitFor(() => expect(list?.profiles).toHaveLength(PER_PAGE_DEFAULT));

  await removeMemberFromChannel(signedIn.serverUrl, 'crowd', NAMES[0]);
  act(() => events.emit(Events.REMOVE_USER_FROM_CHANNEL, NAMES[0]));
  const relent = signedIn.server.answerWith(403);
  await act(async () => list?.fetchMore());
  await waitFor(() => expect(list).toMatchObject({hasFailed: true, loading: false}));
  relent();
  await act(async () => list?.fetchMore());

  await waitFor(() => expect(list?.profiles.map(({username}) => username)).toEqual(['alice', ...NAMES.slice(1)]));
});
