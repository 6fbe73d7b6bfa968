import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {screen} from '@testing-library/react-native';
import {Text} from 'react-native';
import {filter, firstValueFrom} from 'rxjs';

import {Tutorial} from '@/constants/tutorial';
import {observeTutorialWatched} from '@/database/queries/global';

import {useTutorialOnce} from './use_tutorial_once';

function Page() {
  const {visible} = useTutorialOnce(Tutorial.EMOJI_SKIN_SELECTOR);
  return <Text>{visible ? 'Page with a hint' : 'Page'}</Text>;
}

test('a hint counts as seen once it has gone with its page', async () => {
  const app = await signedInServer();
  renderInApp(<Page />, app);
  await screen.findByText('Page with a hint');
  screen.unmount();
  await firstValueFrom(observeTutorialWatched(Tutorial.EMOJI_SKIN_SELECTOR).pipe(filter(Boolean)));
});
