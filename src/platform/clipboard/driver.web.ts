import type {ClipboardDriver} from '.';

const TYPE = 'text/plain';

export const driver: ClipboardDriver = {
  hasSelectedText: () => getSelection()?.isCollapsed === false,
  setClipboardText: (text) =>
    typeof text === 'string'
      ? navigator.clipboard.writeText(text)
      : navigator.clipboard.write([new ClipboardItem({[TYPE]: text.then((known) => new Blob([known], {type: TYPE}))})]),
};
