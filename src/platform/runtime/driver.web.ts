import type {RuntimeDriver} from '.';
import {loadFonts} from './browser_fonts';
import {hideOtherButtonsFromToolkit} from './browser_mouse';
import {hideCoveringFromToolkit} from './browser_sizes';
import {hideSplash} from './browser_splash';
import {driver as simulated} from './driver.sim';
import {keepAppForOffline} from './service_worker';
import {claimApp, onClaimLost} from './tab_claim';

hideOtherButtonsFromToolkit();
hideCoveringFromToolkit();

export const driver: RuntimeDriver = {
  // A page cannot close itself, and its splash stays by itself. So `exitApp` and `holdSplash` are the simulated ones.
  ...simulated,
  pageOrigin: location.origin,
  setGlobalErrorHandler(handle) {
    // The page goes on after both kinds of errors, so neither is fatal.
    window.onerror = (message, _source, _line, _column, error) => handle(error ?? message, false);
    window.onunhandledrejection = (event) => handle(event.reason, false);
  },
  reloadApp: () => location.reload(),
  hideSplash,
  keepAppForOffline,
  loadFonts,
  hasSecureContext: () => isSecureContext,
  claimApp,
  onClaimLost,
};
