import {files} from '@/platform/files';
import {SVG_TYPE, svgAddress, tree} from '@/platform/files/browser_store';
import {nameOf, plainPath} from '@/platform/files/paths';
import {links} from '@/platform/links';
import {isIPhone} from '@/platform/runtime/browser_iphone';

import {OfferHost, showOffer} from './browser_offer';
import type {DocumentsDriver} from './index';
import {mailAddress, readableText, wholeText} from './texts';

const MAX_SHOWN_TEXT_BYTES = 512 * 1024;
const DOWNLOAD_START_TIME = 60_000;

export const driver: DocumentsDriver = {
  shareText: (content) => showOffer({title: content.title ?? '', text: wholeText(content)}),
  shareFile: async (path) => showOffer({title: nameOf(path), download: downloadOf([path])}),

  opensPdfs: !isIPhone,

  // Never by the file's own address: an SVG or XML file opened that way runs its script with the rights of our page.
  async openDocument({path, mimeType, title}) {
    const file = tree.read(plainPath(path));
    const download = downloadOf([path]);
    if (mimeType === 'application/pdf' && navigator.pdfViewerEnabled) {
      const pdf = URL.createObjectURL(file.slice(0, file.size, mimeType));
      await showOffer({title, pdf, download});
      URL.revokeObjectURL(pdf);
    } else if (mimeType === SVG_TYPE) {
      await showOffer({title, picture: {uri: await svgAddress(file)}, download});
    } else if (mimeType.startsWith('image/')) {
      await showOffer({title, picture: {uri: files.displayUri(path)}, download});
    } else if (/^(audio|video)\//.test(mimeType)) {
      await showOffer({
        title,
        recording: {uri: files.displayUri(path), isVideo: mimeType.startsWith('video/')},
        download,
      });
    } else if (/^text\/|[/+](json|xml)$/.test(mimeType) && file.size <= MAX_SHOWN_TEXT_BYTES) {
      await showOffer({title, text: readableText(await file.arrayBuffer()), download});
    } else {
      download();
    }
  },
  saveFile,
  saveToPhotos: saveFile,

  // An address cannot carry files: they are downloaded for the user to attach.
  async email(mail) {
    downloadOf(mail.files)();
    await links.open(mailAddress(mail));
  },
  shareMail: async ({subject, body, files: paths}) =>
    showOffer({title: subject, text: body, download: paths.length > 0 ? downloadOf(paths) : undefined}),
  Host: OfferHost,
};

async function saveFile(path: string) {
  downloadOf([path])();
}

/** Takes the files now, so that it works also when the caller has deleted them meanwhile. */
function downloadOf(paths: string[]): () => void {
  const taken = paths.map(
    (path) => new File([tree.read(plainPath(path))], nameOf(path), {type: 'application/octet-stream'}),
  );
  return () =>
    taken.forEach((file) => {
      const href = URL.createObjectURL(file);
      Object.assign(document.createElement('a'), {href, download: file.name}).click();
      setTimeout(() => URL.revokeObjectURL(href), DOWNLOAD_START_TIME);
    });
}
