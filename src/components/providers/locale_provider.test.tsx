import {act, render, screen} from '@testing-library/react-native';

import {testDevice} from '@/platform/testing';

import {FormattedText} from '../formatted_text';
import {LocaleProvider} from './locale_provider';

test('before a sign-in the app speaks the language to which the user has switched the phone meanwhile', async () => {
  render(
    <LocaleProvider>
      <FormattedText id='mobile.post.cancel' defaultMessage='Cancel' />
    </LocaleProvider>,
  );
  await screen.findByText('Cancel');
  act(() => testDevice.appState.set('background'));
  testDevice.facts.setLanguage('vi-VN');
  act(() => testDevice.appState.set('active'));
  await screen.findByText('Hủy');
});
