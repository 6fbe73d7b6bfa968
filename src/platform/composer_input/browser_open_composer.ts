// What is pasted or dropped on the page, and typed while no field has the focus, belongs to the composer that is open.

import {type DropTarget, takeDroppedFiles} from './browser_drop';

type OpenComposer = DropTarget & {
  /** The thread or channel that it writes to. */
  placeId?: string;
  /** See `ComposerInputProps`. */
  sendEarly: (message: string) => Promise<unknown> | undefined;
};

let open: OpenComposer | undefined;
let latest: OpenComposer | undefined;
/** When the page above it has closed. */
let uncoveredAt = 0;

takeDroppedFiles(() => open);

/** Gives this composer all keys, pasted text and dropped files, until the returned function is called or another opens. */
export function openComposer(composer: OpenComposer): () => void {
  const isSame = latest?.field === composer.field && latest.placeId === composer.placeId;
  uncoveredAt = isSame ? Date.now() : 0;
  latest = composer;
  open = composer;
  return () => {
    if (open === composer) {
      open = undefined;
    }
  };
}

export const getOpenComposer = () => open;

export const msSinceUncovered = () => Date.now() - uncoveredAt;

/** The composer for what is typed on this control. On a page that lies beside the home, nobody writes to the home's conversation. */
export function composerFor(control: Element | null): OpenComposer | undefined {
  const page = control?.closest('[data-beside]');
  return open && (!page || page.contains(open.field)) ? open : undefined;
}
