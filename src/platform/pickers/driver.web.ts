import {fromBrowserFile} from './browser_file';
import type {PickedFile, PickersDriver} from './index';

export const driver: PickersDriver = {
  // A phone's browser opens the camera; any other shows its file dialog.
  openCamera: (mode) => choose({accept: mode === 'video' ? 'video/*' : 'image/*', capture: 'environment'}),

  // The dialog can only be limited to one file. If there are too many, the caller has to tell the user.
  openLibrary: (selectionLimit) => choose({accept: 'image/*,video/*', multiple: selectionLimit !== 1}),
  takeInterrupted: async () => [],
  pickDocuments: ({type, multiple}) => choose({accept: type === '*/*' ? '' : type, multiple}),
};

async function choose(settings: {accept: string; multiple?: boolean; capture?: string}): Promise<PickedFile[]> {
  const input = Object.assign(document.createElement('input'), {type: 'file', hidden: true}, settings);
  document.body.append(input);
  try {
    await new Promise((resolve) => {
      input.onchange = resolve;
      input.oncancel = resolve;

      // Unlike `click`, this throws when the browser refuses, so nobody waits for a dialog that never came.
      input.showPicker();
    });
    return Array.from(input.files ?? [], fromBrowserFile);
  } finally {
    input.remove();
  }
}
