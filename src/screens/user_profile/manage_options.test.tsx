import {listenTo} from '@test/listening';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {Events} from '@/constants/events';
import {testDevice} from '@/platform/testing';

import {ManageUserOptions} from './manage_options';

const OPTIONS = [
  {option: 'Make Channel Admin', event: Events.MANAGE_USER_CHANGE_ROLE, told: {userId: 'other', schemeAdmin: true}},
  {option: 'Remove from Channel', confirm: 'Remove', event: Events.REMOVE_USER_FROM_CHANNEL, told: 'other'},
];

describe.each(OPTIONS)('$option', ({option, confirm, event, told}) => {
  test.each([200, 403])('is told to the list of members only if the server agrees: %i', async (code) => {
    const signedIn = await signedInServer();
    signedIn.server.answerWith(code, undefined, {message: 'Refused', body: code === 200 ? {} : undefined, times: 1});
    const listener = listenTo(event);
    renderInApp(
      <ManageUserOptions
        channelId='channel'
        userId='other'
        isChannelAdmin={false}
        canChangeMemberRoles
        canRemoveUser
      />,
      signedIn,
    );
    await act(async () => fireEvent.press(screen.getByText(option)));
    if (confirm) {
      act(() => testDevice.alerts.press(confirm));
    }
    const outcome = () => [listener.mock.calls.flat(), testDevice.alerts.current()?.message];
    await waitFor(() => expect(outcome()).toEqual(code === 200 ? [[told], undefined] : [[], 'Refused']));
  });
});
