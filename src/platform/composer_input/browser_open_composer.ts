// What is pasted or dropped on the page, and typed while no field has the focus, belongs to the composer that is open.

import {type DropTarget, takeDroppedFiles} from './browser_drop';

type OpenComposer = DropTarget & {
  /** The thread or channel that the composer writes to. */
  placeId?: string;
  /** See `ComposerInputProps`. */
  sendEarly: (message: string) => Promise<unknown> | undefined;
};

let open: OpenComposer | undefined;
let latest: OpenComposer | undefined;
/** When the page above the open composer has closed, or 0. */
let uncoveredAt = 0;
/** All composers that are drawn, the covered ones too. */
const drawn = new Set<DropTarget>();

takeDroppedFiles((target) => {
  const control = target instanceof Element ? target : null;
  const forKeys = composerFor(control);
  return forKeys && (composerAround(control) ?? forKeys);
});

/** Lets files be dropped on the composer's own conversation while another lies open beside it. */
export function noteComposer(composer: DropTarget): () => void {
  drawn.add(composer);
  return () => void drawn.delete(composer);
}

/** The composer of the conversation in which the element stands. None if it stands in none, or beside several. */
function composerAround(element: Element | null): DropTarget | undefined {
  const [composer, another] = [...drawn].filter(({field}) => element?.contains(field));
  if (element && !composer) {
    return composerAround(element.parentElement);
  }
  return another ? undefined : composer;
}

/**
 * Gives this composer all keys, pasted text and dropped files, until the returned function is called or another opens.
 */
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

/** The composer for what is typed on a control. On a page beside the home, nobody writes to the home's conversation. */
export function composerFor(control: Element | null): OpenComposer | undefined {
  const page = control?.closest('[data-beside]');
  return open && (!page || page.contains(open.field)) ? open : undefined;
}
