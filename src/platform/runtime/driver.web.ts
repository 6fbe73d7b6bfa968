import type {RuntimeDriver} from '.';
import {loadFonts} from './browser_fonts';
import {hideOtherButtonsFromToolkit} from './browser_mouse';
import {driver as simulated} from './driver.sim';
import {claimApp, onClaimLost} from './tab_claim';

hideOtherButtonsFromToolkit();

export const driver: RuntimeDriver = {
  // A page has no splash screen and cannot close itself: these stay the simulated ones.
  ...simulated,
  pageOrigin: location.origin,
  setGlobalErrorHandler(handle) {
    // A page lives on after either, so neither is fatal.
    window.onerror = (message, _source, _line, _column, error) => handle(error ?? message, false);
    window.onunhandledrejection = (event) => handle(event.reason, false);
  },
  reloadApp: () => location.reload(),
  loadFonts,
  hasSecureContext: () => isSecureContext,
  claimApp,
  onClaimLost,
};
