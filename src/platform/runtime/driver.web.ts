import {emptyFunction} from '@/utils/functions';

import type {RuntimeDriver} from '.';
import {copyAsDocument} from './browser_copy';
import {loadFonts, newestEmoji} from './browser_fonts';
import {hideOtherButtonsFromToolkit, pressLinksByMiddleButton} from './browser_mouse';
import {hideCoveringFromToolkit} from './browser_sizes';
import {hideSplash} from './browser_splash';
import {CONFIGURED_APP} from './configured_app';
import {keepAppForOffline} from './service_worker';
import {claimApp, onClaimLost} from './tab_claim';

hideOtherButtonsFromToolkit();
hideCoveringFromToolkit();
pressLinksByMiddleButton();
copyAsDocument();

export const driver: RuntimeDriver = {
  appInfo: CONFIGURED_APP,
  pageOrigin: location.origin,
  setGlobalErrorHandler(handle) {
    // The page goes on after both kinds of errors, so neither is fatal.
    window.onerror = (message, _source, _line, _column, error) => handle(error ?? message, false);
    window.onunhandledrejection = (event) => handle(event.reason, false);
  },
  reloadApp: () => location.reload(),
  // A page cannot close itself, and its splash stays by itself.
  exitApp: emptyFunction,
  holdSplash: emptyFunction,
  hideSplash,
  keepAppForOffline,
  loadFonts,
  newestEmoji,
  hasSecureContext: () => isSecureContext,
  claimApp,
  onClaimLost,
};
