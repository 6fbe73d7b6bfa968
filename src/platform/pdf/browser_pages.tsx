/*
 * Shows a document as a scrolling column of pages and mounts just those near the view. The view's
 * size, the zoom and the page ratios give the layout, and the scroll position picks the pages from
 * it. Pages report their real ratios once they are loaded, which changes the layout again. So that
 * the reader does not lose the place, a spot is remembered before a change and scrolled back to
 * after it.
 */
import type {PDFDocumentProxy} from 'pdfjs-dist';
import {type CSSProperties, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState} from 'react';

import type {OpenedPdf} from './browser_document';
import {listenToInput, pointIn} from './browser_input';
import {BrowserPage} from './browser_page';
import {layOutPages, pageAt, pagesNear, pointOf, type Spot, spotAt} from './layout';

type Props = OpenedPdf & {onTap: () => void; onLink: (url: string) => void};
type PageReference = Parameters<PDFDocumentProxy['getPageIndex']>[0];
type Point = {x: number; y: number};

const ZOOM = {least: 1, most: 5, byDoubleTap: 2.5};
/** Within this time, a tap may become a double one. */
const DOUBLE_TAP_MS = 250;

/** The pages near the view, on canvases: nothing of the document can be marked, copied, saved or printed. */
export function BrowserPages({document: pdf, ratio, onTap, onLink}: Props) {
  const view = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState({width: 0, height: 0});
  const [top, setTop] = useState(0);
  const [zoom, setZoom] = useState(ZOOM.least);
  // Every page starts with the ratio of the first and is corrected by `onMeasure`.
  const [ratios, setRatios] = useState<readonly number[]>(() => Array<number>(pdf.numPages).fill(ratio));
  const layout = useMemo(() => layOutPages(ratios, size.width, zoom), [ratios, size.width, zoom]);

  /** A spot of the document that keeps its place in the view while the layout changes. */
  const held = useRef<{spot: Spot; at: Point}>({spot: {page: 0, down: 0, across: 0.5}, at: {x: 0, y: 0}});
  // Must run while `layout` is still the one on the screen, because the scroll position is
  // translated with it.
  const hold = (at: Point) => {
    const {scrollLeft = 0, scrollTop = 0} = view.current ?? {};
    held.current = {spot: spotAt(layout, {x: scrollLeft + at.x, y: scrollTop + at.y}), at};
  };
  // Runs before the browser paints, so the new layout never shows at the old scroll position.
  useLayoutEffect(() => {
    const {spot, at} = held.current;
    const {x, y} = pointOf(layout, spot);
    view.current?.scrollTo(x - at.x, y - at.y);
  }, [layout]);

  // Without a point, as with the keys, the middle of the view stays in place. The spot is held
  // before the zoom is set, since afterwards the old layout is gone.
  function zoomBy(factor: number, at: Point = {x: size.width / 2, y: size.height / 2}) {
    hold(at);
    setZoom((before) => Math.min(ZOOM.most, Math.max(ZOOM.least, before * factor)));
  }
  // The listeners are added once, yet each call sees the current layout and size.
  const handleZoom = useEffectEvent(zoomBy);
  useEffect(() => (view.current ? listenToInput(view.current, (factor, at) => handleZoom(factor, at)) : undefined), []);
  useEffect(() => {
    const element = view.current;
    if (!element) {
      return undefined;
    }
    // The observer also reports once at the start. Until then the width is 0 and no page is
    // mounted.
    const observer = new ResizeObserver(() => setSize({width: element.clientWidth, height: element.clientHeight}));
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  useEffect(() => (view.current ? hideInPrint(view.current) : undefined), []);

  const tap = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(tap.current), []);

  // A target that cannot be resolved leaves the view where it is.
  async function followInside(target: unknown) {
    const page = await findPage(pdf, target).catch(() => undefined);
    if (page !== undefined) {
      view.current?.scrollTo({top: layout.tops[page]});
    }
  }

  return (
    <>
      <div
        ref={view}
        tabIndex={0}
        role='document'
        data-testid='pdf.pages'
        style={styles.view}
        onScroll={({currentTarget}) => {
          // After scrolling, the middle of the upper edge is what stays in place when the window
          // is resized or a page above turns out longer.
          hold({x: size.width / 2, y: 0});
          setTop(currentTarget.scrollTop);
        }}
        onContextMenu={(event) => event.preventDefault()}
        onClick={({detail}) => {
          // `detail` counts the clicks in a row. The second one clears the timer of the first, so
          // a double tap zooms without calling `onTap`.
          clearTimeout(tap.current);
          if (detail === 1) {
            tap.current = setTimeout(onTap, DOUBLE_TAP_MS);
          }
        }}
        onDoubleClick={(event) => {
          // Goes back to the full page from any enlargement: at zoom 4 the factor is 0.25, which
          // gives 1. From 1 it goes to 2.5.
          const factor = zoom > ZOOM.least ? ZOOM.least / zoom : ZOOM.byDoubleTap;
          zoomBy(factor, pointIn(event.currentTarget, event));
        }}
      >
        <div style={{position: 'relative', width: layout.width, height: layout.height}}>
          {size.width > 0 &&
            pagesNear(layout, top, size.height).map((index) => (
              <BrowserPage
                key={index}
                pdf={pdf}
                index={index}
                width={layout.pageWidth}
                style={{left: layout.left, top: layout.tops[index], height: layout.pageWidth * ratios[index]}}
                onMeasure={(measured) =>
                  setRatios((before) => (before[index] === measured ? before : before.with(index, measured)))
                }
                onLink={onLink}
                onLinkInside={followInside}
              />
            ))}
        </div>
      </div>
      {pdf.numPages > 1 && (
        <div aria-hidden style={styles.place}>
          {pageAt(layout, top + size.height / 2) + 1} / {pdf.numPages}
        </div>
      )}
    </>
  );
}

/** The index of the page that a link inside the document leads to. */
async function findPage(pdf: PDFDocumentProxy, target: unknown): Promise<number | undefined> {
  // A string is a named destination, which the document has to look up. Otherwise the target is
  // the destination itself, an array that begins with the page.
  const destination = typeof target === 'string' ? await pdf.getDestination(target) : target;
  const page: unknown = Array.isArray(destination) ? destination[0] : undefined;
  // The page is either a reference to an object in the file or already an index from 0.
  return typeof page === 'object' && page ? pdf.getPageIndex(page as PageReference) : (page as number | undefined);
}

/** Hides the document in print, because a print can be saved as a file. */
function hideInPrint(view: HTMLElement): () => void {
  const listening = new AbortController();
  // An empty value removes the inline style again, so the view is visible as before.
  const show = (visibility: string) => () => Object.assign(view.style, {visibility});
  window.addEventListener('beforeprint', show('hidden'), {signal: listening.signal});
  window.addEventListener('afterprint', show(''), {signal: listening.signal});
  return () => listening.abort();
}

const styles = {
  view: {
    position: 'absolute',
    inset: 0,
    overflow: 'auto',
    outline: 'none',
    touchAction: 'pan-x pan-y',
    userSelect: 'none',
  },
  place: {
    position: 'absolute',
    right: 16,
    bottom: 16,
    padding: '4px 10px',
    borderRadius: 12,
    font: '12px OpenSans, system-ui, sans-serif',
    color: '#ffffff',
    backgroundColor: '#000000a6',
    pointerEvents: 'none',
  },
} satisfies Record<string, CSSProperties>;
