/** Where the pages of a document lie, one below the other, all as wide as the first fits into the view. */
interface PageLayout {
  pageWidth: number;
  left: number;
  /** Where each page begins; one more for the end. */
  tops: number[];
  width: number;
  height: number;
}

/** A spot of the document, which stays where it is when the pages around it change their size. */
export type Spot = {page: number; down: number; across: number};

type Point = {x: number; y: number};

const MAX_PAGE_WIDTH = 900;
const GAP = 8;

/** `ratios` holds the height of each page by its width. */
export function layOutPages(ratios: readonly number[], viewWidth: number, zoom: number): PageLayout {
  const pageWidth = Math.max(1, Math.min(viewWidth - 2 * GAP, MAX_PAGE_WIDTH)) * zoom;
  const width = Math.max(viewWidth, pageWidth + 2 * GAP);
  const tops = [GAP];
  for (const ratio of ratios) {
    tops.push(tops[tops.length - 1] + pageWidth * ratio + GAP);
  }
  return {pageWidth, left: (width - pageWidth) / 2, tops, width, height: tops[tops.length - 1]};
}

/** The page at that height, by its index. */
export function pageAt({tops}: PageLayout, y: number): number {
  let first = 0;
  let last = tops.length - 2;
  while (first < last) {
    const middle = Math.ceil((first + last) / 2);
    if (tops[middle] <= y) {
      first = middle;
    } else {
      last = middle - 1;
    }
  }
  return first;
}

/** The pages in the view and half a view around it. */
export function pagesNear(layout: PageLayout, top: number, viewHeight: number): number[] {
  const first = pageAt(layout, top - viewHeight / 2);
  const last = pageAt(layout, top + 1.5 * viewHeight);
  return Array.from({length: last - first + 1}, (_, index) => first + index);
}

export function spotAt(layout: PageLayout, {x, y}: Point): Spot {
  const page = pageAt(layout, y);
  const {tops, left, pageWidth} = layout;
  return {page, down: (y - tops[page]) / (tops[page + 1] - tops[page]), across: (x - left) / pageWidth};
}

export function pointOf({tops, left, pageWidth}: PageLayout, {page, down, across}: Spot): Point {
  return {x: left + across * pageWidth, y: tops[page] + down * (tops[page + 1] - tops[page])};
}
