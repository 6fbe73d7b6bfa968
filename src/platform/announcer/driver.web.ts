import type {AnnouncerDriver} from '.';

/** Long enough for a screen reader to notice the text, which would later be read at the end of the page. */
const LINE_STAYS_MS = 5000;

/** Not visible, but not hidden either, because screen readers skip hidden elements. */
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
