import {createFact} from '@/platform/signal';

import type {ColorScheme} from '.';

const KEY = 'appearance';

/** Whether the app's theme is light or dark. In a browser the dialogs and the next start look the same. */
export const appearance = createFact<ColorScheme | undefined>(KEY, undefined);

export function keepAppearance(scheme: ColorScheme, systemScheme: ColorScheme): void {
  appearance.set(scheme);
  try {
    // Whoever has no theme of their own follows the system, which may have changed by the next start.
    if (scheme === systemScheme) {
      localStorage.removeItem(KEY);
    } else {
      localStorage.setItem(KEY, scheme);
    }
  } catch {
    // A browser may refuse all storage. Then the next start follows the system.
  }
}
