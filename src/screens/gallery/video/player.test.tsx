import {connectedServer} from '@test/connected_server';
import {renderInApp} from '@test/render';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';
import {GestureDetector, type PanGesture} from 'react-native-gesture-handler';
import {fireGestureHandler} from 'react-native-gesture-handler/jest-utils';

import {ProgressBar} from '@/components/states/progress_bar';
import {files} from '@/platform/files';
import {MediaPlayer} from '@/platform/media';
import {getLocalFilePathFromFile} from '@/utils/file/cache';

import {VideoPage} from './index';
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

test('after an outage a video that failed is tried again, and one that plays from the device goes on', async () => {
  const app = await connectedServer();
  const videoOf = (id: string) => ({
    id,
    type: 'video' as const,
    uri: '',
    name: `${id}.mp4`,
    extension: 'mp4',
    mime_type: 'video/mp4',
    size: 4,
    lastPictureUpdate: 0,
    cacheKey: id,
  });
  await files.writeText(getLocalFilePathFromFile(app.serverUrl, videoOf('kept')), 'film');
  const rules = {canDownloadFiles: true, enableSecureFilePreview: false};
  const page = {rules, disabled: false, isCurrent: true, startsAtOnce: true, hasBars: true, times: new Map()};
  const on = {onDownload() {}, toggleBars() {}};
  renderInApp(
    <>
      <VideoPage item={videoOf('kept')} {...page} {...on} />
      <VideoPage item={videoOf('lost')} {...page} {...on} />
    </>,
    app,
  );
  const players = () => screen.UNSAFE_queryAllByType(MediaPlayer);
  const uris = () => players().map(({props}) => String(props.uri));
  const lost = expect.stringMatching(/^http.*lost/);
  const kept = expect.stringMatching(/^file:.*kept/);
  expect(uris()).toEqual([expect.stringMatching(/^http.*kept/), lost]);
  act(() => players().forEach(({props}) => props.onError()));
  expect(uris()).toEqual([kept]);

  app.server.dropSockets();
  await waitFor(() => expect(uris()).toHaveLength(2));
  expect(uris()).toEqual([kept, lost]);
});
