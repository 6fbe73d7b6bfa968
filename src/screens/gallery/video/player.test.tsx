import {renderInApp} from '@test/render';
import {act, fireEvent, screen} from '@testing-library/react-native';
import {GestureDetector, type PanGesture} from 'react-native-gesture-handler';
import {fireGestureHandler} from 'react-native-gesture-handler/jest-utils';

import {ProgressBar} from '@/components/states/progress_bar';
import {MediaPlayer} from '@/platform/media';

import {Player} from './player';

test('a drag to the middle of the bar goes on from the middle of the video', async () => {
  const on = {onTime() {}, onFullscreen() {}, onError() {}};
  renderInApp(<Player uri='file:///a.mp4' startsAtOnce isFullscreen={false} {...on} />);
  const {ref, onLoad} = screen.UNSAFE_getByType(MediaPlayer).props;
  const seek = jest.fn();
  ref.current = {seek};
  act(() => {
    onLoad({duration: 60});
  });
  fireEvent(screen.UNSAFE_getByType(ProgressBar), 'layout', {nativeEvent: {layout: {width: 200}}});

  // The detector gets the gesture of a new drawing a moment later.
  await act(async () => {});
  const {gesture} = screen.UNSAFE_getAllByType(GestureDetector).at(-1)?.props ?? {};
  act(() => fireGestureHandler<PanGesture>(gesture, [{x: 10}, {x: 100}]));
  expect(seek).toHaveBeenLastCalledWith(30);
  screen.getByText('0:30');
});
