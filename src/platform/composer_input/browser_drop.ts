import {isForeign, takesLetters} from '../browser_field';

/** The browser tells again and again of files that are dragged over the window, at least this often. */
const DRAGGED_AGAIN_MS = 600;
const TARGET_LOOK = {outline: '2px dashed', outlineOffset: '-4px'};

export type DropTarget = {field: HTMLElement; takeFiles: (files: File[]) => void};

/** Takes dropped files. Without a target they are refused here, or the browser would leave the app for the file. */
export function takeDroppedFiles(findTarget: (on: EventTarget | null) => DropTarget | undefined): void {
  let marking: Animation | undefined;
  const targetOf = (event: DragEvent) => (isForeign(event.target) ? undefined : findTarget(event.target));

  const offerTarget = (event: DragEvent) => {
    if (event.dataTransfer?.types.includes('Files') && !isTaken(event)) {
      const target = targetOf(event);
      event.preventDefault();
      event.dataTransfer.dropEffect = target ? 'copy' : 'none';
      // An animation ends by itself and leaves the field's own style alone.
      marking?.cancel();
      marking = target?.field.animate([TARGET_LOOK, TARGET_LOOK], DRAGGED_AGAIN_MS);
    }
  };
  window.addEventListener('dragover', offerTarget);
  // If a new message has just moved the page beneath the mouse, only this event comes before the drop.
  window.addEventListener('dragenter', offerTarget);
  window.addEventListener('drop', (event) => {
    const files = [...(event.dataTransfer?.files ?? [])];
    if (files.length > 0 && !isTaken(event)) {
      event.preventDefault();
      const target = targetOf(event);
      target?.takeFiles(files);
      // Somebody who writes goes on where they are. Otherwise the next Enter would press what had the focus before.
      if (!takesLetters(document.activeElement)) {
        target?.field.focus();
      }
    }
  });
}

/** Whether something that is not the app's takes the files. A field for files does so by itself. */
function isTaken(event: DragEvent) {
  return isForeign(event.target) && (event.defaultPrevented || event.composedPath()[0] instanceof HTMLInputElement);
}
