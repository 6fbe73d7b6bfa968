import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, screen} from '@testing-library/react-native';

import {storeConfig} from '@/actions/local/config';

import {Watermark} from '.';

test("it names the user while the server asks for it, out of a screen reader's way", async () => {
  const {serverUrl} = await signedInServer({config: {ExperimentalEnableWatermark: 'true'}});
  renderInApp(<Watermark />);
  const text = new RegExp(`^alice ${serverUrl} \\d+/\\d+/\\d{4} \\d+:\\d\\d [AP]M$`);

  await screen.findAllByText(text, {includeHiddenElements: true});
  expect(screen.queryAllByText(text)).toEqual([]);

  await act(() => storeConfig(serverUrl, {ExperimentalEnableWatermark: 'false'}));
  expect(screen.queryAllByText(text, {includeHiddenElements: true})).toEqual([]);
});
