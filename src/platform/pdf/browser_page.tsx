/*
 * Draws one page of a PDF on a canvas and lays transparent buttons over its links. An effect waits
 * a moment, fetches the page, reports its shape to the parent, renders it and then reads its
 * links. A change of document, index or width cancels that run and starts another. The earlier
 * canvas stays, stretched to the new size, until the new one is complete.
 */
import type {PDFDocumentProxy, PDFPageProxy, RenderTask} from 'pdfjs-dist';
import {type CSSProperties, useEffect, useEffectEvent, useRef, useState} from 'react';

import {logDebug} from '@/utils/log';

import {ratioOf} from './browser_document';

type Props = {
  pdf: PDFDocumentProxy;
  index: number;
  width: number;
  style: CSSProperties;
  onMeasure: (ratio: number) => void;
  onLink: (url: string) => void;
  /** The target as the document names it. */
  onLinkInside: (target: unknown) => void;
};

type PageLink = {id: string; url?: string; dest?: unknown; overlaidText?: string; area: CSSProperties};

/** A canvas of that many takes 32 MB. A larger page is drawn less sharply. */
const MAX_PIXELS = 8 * 1024 * 1024;
/** A page that only passes by is not drawn, nor is one whose size still changes. */
const SETTLING_MS = {firstDrawing: 40, nextDrawing: 200};

export function BrowserPage({pdf, index, width, style, onMeasure, onLink, onLinkInside}: Props) {
  const canvases = useRef<HTMLDivElement>(null);
  const [links, setLinks] = useState<PageLink[]>([]);
  // The parent passes a new function on each render. As an effect event it is no dependency, so
  // the drawing does not restart.
  const measure = useEffectEvent(onMeasure);

  useEffect(() => {
    let drawing: RenderTask | undefined;
    let isOver = false;

    async function draw() {
      const page = await pdf.getPage(index + 1);
      if (isOver) {
        return;
      }
      // Reported before the slow drawing, so that the layout is corrected early. The width does
      // not depend on it, so this starts no second drawing.
      measure(ratioOf(page));
      const canvas = canvasFor(page, width);
      const {width: fullWidth} = page.getViewport({scale: 1});
      drawing = page.render({canvas, viewport: page.getViewport({scale: canvas.width / fullWidth})});
      await drawing.promise;
      canvases.current?.replaceChildren(canvas);
      setLinks(await linksOf(page));
    }

    // While the user zooms, the width changes again and again, and each change clears the timer. A
    // page that has a canvas can wait longer, because it already shows something.
    const delay = canvases.current?.childElementCount ? SETTLING_MS.nextDrawing : SETTLING_MS.firstDrawing;
    const timer = setTimeout(() => {
      // Cancelling makes the render promise reject, so errors after the end are expected and not
      // logged.
      draw().catch((error: unknown) => isOver || logDebug(`error on drawing page ${index + 1} of a PDF`, error));
    }, delay);
    return () => {
      isOver = true;
      clearTimeout(timer);
      drawing?.cancel();
    };
  }, [pdf, index, width]);

  return (
    <div style={{...styles.page, ...style, width}}>
      <div ref={canvases} role='img' aria-label={`${index + 1} / ${pdf.numPages}`} style={styles.fill} />
      {links.map(({id, url, dest, overlaidText, area}) => (
        <button
          key={id}
          type='button'
          role='link'
          aria-label={overlaidText || url}
          title={url}
          style={{...styles.link, ...area}}
          onClick={(event) => {
            // Otherwise the click would also reach the view around the pages and count as a tap on
            // the document.
            event.stopPropagation();
            if (url) {
              onLink(url);
            } else {
              onLinkInside(dest);
            }
          }}
        />
      ))}
    </div>
  );
}

function canvasFor(page: PDFPageProxy, shownWidth: number): HTMLCanvasElement {
  const ratio = ratioOf(page);
  // The cap keeps width times height within `MAX_PIXELS`. An A4 page gets at most about 2435 by
  // 3444 pixels, however far it is enlarged.
  const width = Math.min(shownWidth * devicePixelRatio, Math.sqrt(MAX_PIXELS / ratio));
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(width));
  canvas.height = Math.max(1, Math.round(width * ratio));
  Object.assign(canvas.style, styles.fill);
  return canvas;
}

async function linksOf(page: PDFPageProxy): Promise<PageLink[]> {
  const viewport = page.getViewport({scale: 1});
  const annotations = await page.getAnnotations();
  return annotations
    .filter(({subtype, url, dest}) => subtype === 'Link' && (url || dest))
    .map(({id, url, dest, overlaidText, rect}) => {
      // PDF coordinates run upwards and a page may be rotated, so either corner can end up left or
      // on top. Hence the minimum and the absolute difference below.
      const [x1, y1] = viewport.convertToViewportPoint(rect[0], rect[1]);
      const [x2, y2] = viewport.convertToViewportPoint(rect[2], rect[3]);
      const area = {
        left: share(Math.min(x1, x2), viewport.width),
        top: share(Math.min(y1, y2), viewport.height),
        width: share(Math.abs(x2 - x1), viewport.width),
        height: share(Math.abs(y2 - y1), viewport.height),
      };
      return {id, url, dest, overlaidText, area};
    });
}

/**
 * Shares of the page let the links follow every zoom without being read again: 150 of 600 gives
 * `25%`.
 */
function share(part: number, whole: number): string {
  return `${(100 * part) / whole}%`;
}

const styles = {
  page: {position: 'absolute', backgroundColor: '#ffffff', boxShadow: '0 1px 4px #00000040'},
  fill: {display: 'block', width: '100%', height: '100%'},
  link: {position: 'absolute', padding: 0, border: 0, background: 'transparent', cursor: 'pointer'},
} satisfies Record<string, CSSProperties>;
