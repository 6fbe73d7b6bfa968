import type {ClipboardDriver} from '.';

let copied: string[] = [];
let failsNext = false;

export const driver: ClipboardDriver = {
  async setClipboardText(text) {
    if (failsNext) {
      failsNext = false;
      throw new Error('The clipboard refused the text');
    }
    copied.push(await text);
  },
};

export const control = {
  copied: () => copied,
  failNext() {
    failsNext = true;
  },
  reset() {
    copied = [];
    failsNext = false;
  },
};
