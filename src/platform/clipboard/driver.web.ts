import type {ClipboardDriver} from '.';

export const driver: ClipboardDriver = {
  hasSelectedText: () => getSelection()?.isCollapsed === false,
  setClipboardText: (text) => navigator.clipboard.writeText(text),
};
