import {act, fireEvent, render, screen} from '@testing-library/react-native';
import {ScrollView} from 'react-native';
import {SafeAreaInsetsContext} from 'react-native-safe-area-context';

import {useCollapsibleHeader} from './use_collapsible_header';

function List({onSnap}: {onSnap: (offset: number) => void}) {
  const {listScroll} = useCollapsibleHeader(true, onSnap);
  return <ScrollView {...listScroll} testID='list' />;
}

/** Each drag is where the finger lifts and, after a fling, where the list rests. */
test.each([
  {name: 'a short drag up shuts the header', drags: [[40]], snaps: [84]},
  {name: 'a long drag up leaves the list', drags: [[120]], snaps: []},
  {name: 'a drag down near the title opens it', drags: [[300], [100]], snaps: [0]},
  {name: 'a fling down that ends near the title opens it', drags: [[400], [300, 120]], snaps: [0]},
  {name: 'a fling down that ends far from it leaves the list', drags: [[400], [300, 170]], snaps: []},
  {name: 'every drag can snap', drags: [[40], [20]], snaps: [84, 0]},
])('useCollapsibleHeader: $name', async ({drags, snaps}) => {
  const onSnap = jest.fn();
  render(
    <SafeAreaInsetsContext value={{top: 24, bottom: 0, left: 0, right: 0}}>
      <List onSnap={onSnap} />
    </SafeAreaInsetsContext>,
  );
  const fire = (name: string, y = 0) =>
    fireEvent(screen.getByTestId('list'), name, {nativeEvent: {contentOffset: {y}}});

  for (const [lift, rest = lift] of drags) {
    fire('scrollBeginDrag');
    fire('scroll', lift);
    fire('scrollEndDrag');
    fire('scroll', rest);
    fire('momentumScrollEnd', rest);
    await act(async () => {});
  }
  expect(onSnap.mock.calls.flat()).toEqual(snaps);
});
