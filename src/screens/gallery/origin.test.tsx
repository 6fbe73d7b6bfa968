import {aFile} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {screen} from '@testing-library/react-native';

import {fileToGalleryItem} from '@/components/gallery/items';

import {Origin} from './origin';

test.each([
  {of: 'a search, whose post is not stored,', channel_id: 'found', name: 'Found'},
  {of: 'a draft', channel_id: undefined, name: 'Current'},
])('a file of $of is said to be shared in ~$name', async ({channel_id, name}) => {
  const signedIn = await signedInServer({
    prepare(server) {
      server.addChannel({id: 'found', name: 'found', display_name: 'Found'});
      server.addChannel({id: 'current', name: 'current', display_name: 'Current'});
    },
    currentChannelId: 'current',
  });
  renderInApp(<Origin item={fileToGalleryItem(aFile({channel_id}))} />, signedIn);
  expect(await screen.findByText(/^Shared in/)).toHaveTextContent(`Shared in ~${name}`);
});
