import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';

import {PostFrame} from '@/components/post_list/post/frame';
import {SwipeRow} from '@/components/swipe_row';

const MENU = {nativeEvent: {pointerType: 'touch'}, preventDefault() {}, stopPropagation() {}};

test.each([
  [
    'a message',
    (open: () => void) => (
      <PostFrame label='' onLongPress={open} testID='row'>
        {null}
      </PostFrame>
    ),
  ],
  [
    'a draft',
    (open: () => void) => (
      <SwipeRow name='' actions={[]} isOpen={false} onOpenChange={open} onPress={open} onOptions={open} testID='row'>
        {null}
      </SwipeRow>
    ),
  ],
])("a long touch on %s opens one menu, though a phone's browser also asks for its own", async (_, draw) => {
  const open = jest.fn();
  renderInApp(draw(open), await signedInServer());
  fireEvent(screen.getByTestId('row'), 'longPress');
  fireEvent(screen.getByTestId('row'), 'contextMenu', MENU);
  expect(open).toHaveBeenCalledTimes(1);
});
