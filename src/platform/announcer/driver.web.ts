import type {AnnouncerDriver} from '.';

/** Long enough for every reader to fetch it, and gone before somebody reads on to the end of the page. */
const LINE_STAYS_MS = 5000;

/** Out of sight, but not hidden: a reader leaves out what is. */
const UNSEEN = {position: 'fixed', width: '1px', height: '1px', overflow: 'hidden', clipPath: 'inset(50%)'};

let region: HTMLElement | undefined;

export const driver: AnnouncerDriver = {prepare: () => void openRegion(), announce, offersActions: false};

function announce(text: string) {
  const line = document.createElement('div');
  line.textContent = text;
  openRegion().append(line);
  setTimeout(() => line.remove(), LINE_STAYS_MS);
}

function openRegion(): HTMLElement {
  if (!region) {
    region = document.createElement('div');
    region.role = 'log';
    region.ariaLive = 'polite';
    Object.assign(region.style, UNSEEN);
    document.body.append(region);
  }
  return region;
}
