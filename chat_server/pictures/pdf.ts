/*
 * Builds a PDF by hand as numbered text objects, then joins them with the table of byte positions
 * that readers look them up in. The catalog, the page list and two fonts come first, followed by a
 * page object and its drawing for each page. With a password, drawings and link addresses are
 * encrypted under the number of the object that holds them.
 */
import {encryptor} from './pdf_encryption';

/** A line that is a web address is a link. */
type PdfPage = {title: string; lines: string[]};

const LEFT = 64;
const FIRST_BASELINE = 760;
const TITLE_HEIGHT = 28;
const LINE_HEIGHT = 20;
const OBJECTS_BEFORE_PAGES = 4;

/** A one-page document. The built-in fonts know plain Latin letters only. */
export function writePdf(title: string, lines: string[]): Buffer {
  return writePdfPages([{title, lines}]);
}

/** Encrypts the document if there is a password. */
export function writePdfPages(pages: PdfPage[], password?: string): Buffer {
  const encryption = password === undefined ? undefined : encryptor(password);
  const objects: string[] = [];
  function add(write: (encrypt: (text: string) => string) => string): number {
    const id = objects.length + 1;
    objects.push(write((text) => encryption?.encrypt(text, id) ?? text));
    return id;
  }

  // The list of pages is written before the pages exist, so their numbers are worked out ahead:
  // two pages get 5 and 7, their drawings 6 and 8. Another object in front of them must raise
  // OBJECTS_BEFORE_PAGES.
  const pageIds = pages.map((_, index) => OBJECTS_BEFORE_PAGES + 1 + 2 * index);
  add(() => '<< /Type /Catalog /Pages 2 0 R >>');
  add(() => `<< /Type /Pages /Kids [${pageIds.map((id) => `${id} 0 R`).join(' ')}] /Count ${pages.length} >>`);
  add(() => '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>');
  add(() => '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica-Bold >>');
  for (const page of pages) {
    // The page is not in the list yet while this text is made, so with four objects there it
    // becomes 5 and refers to drawing 6.
    add(
      (encrypt) =>
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents ${objects.length + 2} 0 R ` +
        `/Resources << /Font << /Plain 3 0 R /Bold 4 0 R >> >> /Annots [${linksOf(page, encrypt)}] >>`,
    );
    add((encrypt) => {
      const content = encrypt(drawText(page));
      return `<< /Length ${content.length} >>\nstream\n${content}\nendstream`;
    });
  }

  let body = '%PDF-1.4\n';
  let index = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n`;
  objects.forEach((object, place) => {
    // Positions count bytes, and the string's length gives them because latin1 writes one byte per
    // character.
    index += `${String(body.length).padStart(10, '0')} 00000 n \n`;
    body += `${place + 1} 0 obj\n${object}\nendobj\n`;
  });
  const trailer =
    `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R ${encryption?.trailer ?? ''} >>\n` +
    `startxref\n${body.length}\n%%EOF\n`;
  return Buffer.from(body + index + trailer, 'latin1');
}

function drawText({title, lines}: PdfPage): string {
  const text = (line: string) => `(${line.replace(/[()\\]/g, '\\$&')}) Tj T*`;
  return (
    `BT ${LEFT} ${FIRST_BASELINE} Td ${TITLE_HEIGHT} TL /Bold 22 Tf ${text(title)} ` +
    `${LINE_HEIGHT} TL /Plain 12 Tf ${lines.map(text).join(' ')} ET`
  );
}

function linksOf({lines}: PdfPage, encrypt: (text: string) => string): string {
  return lines
    .map((line, index) => {
      // Must follow the steps of drawText: the first line sits at 760 - 28 = 732, the second at
      // 712.
      const baseline = FIRST_BASELINE - TITLE_HEIGHT - LINE_HEIGHT * index;
      const area = `${LEFT} ${baseline - 5} ${LEFT + 6 * line.length} ${baseline + 13}`;
      // In hex, no encrypted byte can end the string early.
      const address = Buffer.from(encrypt(line), 'latin1').toString('hex');
      return /^https?:/.test(line)
        ? `<< /Type /Annot /Subtype /Link /Border [0 0 1] /Rect [${area}] /A << /S /URI /URI <${address}> >> >>`
        : '';
    })
    .join(' ');
}
