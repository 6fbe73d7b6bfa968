import type {PDFDocumentLoadingTask, PDFDocumentProxy, PDFPageProxy, PDFWorker as Worker} from 'pdfjs-dist';

import {startDetached} from '@/utils/detached';

import type {PdfFault} from '.';
import {tree} from '../files/browser_store';
import {plainPath} from '../files/paths';

/** Until a page has been seen, it counts as being shaped like the first one: `ratio` is its height by its width. */
export type OpenedPdf = {document: PDFDocumentProxy; ratio: number};

type Handlers = {
  /** Called again after a wrong password. */
  onPasswordDemand: (answer: (password: string) => void) => void;
  onOpen: (opened: OpenedPdf) => void;
  onError: (fault: PdfFault, error: unknown) => void;
};

/** `scripts/steps/pdf_reader.cjs` puts the reader there. */
const READER_FOLDER = '/pdf_reader/';
const MAX_IMAGE_PIXELS = 64 * 1024 * 1024;

/** Opens a document, and gives what closes it. Only the parts that the shown pages need come into memory. */
export function openPdf(source: string, handlers: Handlers): () => void {
  let task: PDFDocumentLoadingTask | undefined;
  let worker: Worker | undefined;
  let isClosed = false;
  // Until the reader runs, a failure says nothing about the file.
  let fault: PdfFault = 'unreadable';

  async function open() {
    const {getDocument, GlobalWorkerOptions, PDFDataRangeTransport, PDFWorker} =
      await import('pdfjs-dist/legacy/build/pdf.mjs');
    if (isClosed) {
      return;
    }
    GlobalWorkerOptions.workerSrc = `${READER_FOLDER}worker.js`;
    GlobalWorkerOptions.rendererSrc = `${READER_FOLDER}renderer.js`;
    worker = new PDFWorker();
    await worker.promise;
    fault = 'damaged';

    const file = tree.read(plainPath(source));
    const range = new PDFDataRangeTransport(file.size, null);
    range.requestDataRange = async (begin: number, end: number) => {
      try {
        range.onDataRange(begin, new Uint8Array(await file.slice(begin, end).arrayBuffer()));
      } catch (error) {
        fail(error);
      }
    };
    task = getDocument({
      worker,
      range,
      disableAutoFetch: true,
      disableStream: true,
      maxImageSize: MAX_IMAGE_PIXELS,
      wasmUrl: `${READER_FOLDER}decoders/`,
      cMapUrl: `${READER_FOLDER}character_maps/`,
    });
    task.onPassword = (answer: (password: string) => void) => isClosed || handlers.onPasswordDemand(answer);
    const document = await task.promise;
    const ratio = ratioOf(await document.getPage(1));
    if (!isClosed) {
      handlers.onOpen({document, ratio});
    }
  }

  function fail(error: unknown) {
    if (!isClosed) {
      handlers.onError(fault, error);
    }
  }

  open().catch(fail);
  return () => {
    isClosed = true;
    startDetached(
      Promise.resolve(task?.destroy()).finally(() => worker?.destroy()),
      'Closing a PDF',
    );
  };
}

export function ratioOf(page: PDFPageProxy): number {
  const {width, height} = page.getViewport({scale: 1});
  return height / width;
}
