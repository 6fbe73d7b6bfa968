import type {ClipboardDriver} from '.';

export const driver: ClipboardDriver = {setClipboardText: (text) => navigator.clipboard.writeText(text)};
