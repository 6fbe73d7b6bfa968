import {aBookmark} from '@test/fixtures';
import {pressHeaderButton} from '@test/header_button';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen, waitFor} from '@testing-library/react-native';

import {ChannelBookmarkScreen} from '.';

test('whoever renames a bookmark leaves the address alone that somebody else has changed meanwhile', async () => {
  const signedIn = await signedInServer();
  const bookmark = aBookmark({owner_id: 'user'});
  const {bookmarks} = signedIn.server.state;
  bookmarks.save({...bookmark, link_url: 'https://moved.example'});
  renderInApp(<ChannelBookmarkScreen channelId='channel' ownerId='user' type='link' bookmark={bookmark} />, signedIn);
  fireEvent.changeText(await screen.findByTestId('channel_bookmark.title.input'), 'Rules');
  pressHeaderButton();
  await waitFor(() => expect(bookmarks.require(bookmark.id).display_name).toBe('Rules'));
  expect(bookmarks.require(bookmark.id).link_url).toBe('https://moved.example');
});
