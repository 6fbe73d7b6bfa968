import {setStringAsync} from 'expo-clipboard';

import type {ClipboardDriver} from '.';

export const driver: ClipboardDriver = {
  async setClipboardText(text) {
    if (!(await setStringAsync(await text))) {
      throw new Error('The clipboard refused the text');
    }
  },
};
