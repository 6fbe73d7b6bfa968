import {PortalProvider} from '@gorhom/portal';
import {render} from '@testing-library/react-native';
import type {ReactElement, ReactNode} from 'react';
import {SafeAreaProvider} from 'react-native-safe-area-context';
import type {ReactTestInstance} from 'react-test-renderer';

import {MarkdownSettingsProvider} from '@/components/markdown/settings';
import {LocaleProvider} from '@/components/providers/locale_provider';
import type {Database} from '@/database/records/database';
import {ServerContext} from '@/database/server_context';

const PHONE = {frame: {x: 0, y: 0, width: 390, height: 844}, insets: {top: 0, right: 0, bottom: 0, left: 0}};

/** Draws a view as the app would: in English, in the default theme and, with `signedIn`, among a server's screens. */
export function renderInApp(view: ReactElement, signedIn?: {serverUrl: string; database: Database}) {
  const server = signedIn && {serverUrl: signedIn.serverUrl, database: signedIn.database, displayName: 'Practice'};
  const wrapper = ({children}: {children: ReactNode}) => (
    <SafeAreaProvider initialMetrics={PHONE}>
      <LocaleProvider locale='en'>
        <ServerContext value={server}>
          <PortalProvider>
            {server ? <MarkdownSettingsProvider>{children}</MarkdownSettingsProvider> : children}
          </PortalProvider>
        </ServerContext>
      </LocaleProvider>
    </SafeAreaProvider>
  );
  const rendered = render(view, {wrapper});
  Object.defineProperty(Object.getPrototypeOf(rendered.UNSAFE_root), 'toJSON', {value: printed, configurable: true});
  return rendered;
}

/**
 * What Jest prints of an element. Otherwise an expectation that fails prints all that React knows of the view. That
 * takes seconds, and `waitFor` lets many fail.
 */
function printed(this: ReactTestInstance) {
  const {testID, accessibilityLabel} = this.props;
  return {type: this.type, testID, accessibilityLabel};
}
