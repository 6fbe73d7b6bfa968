import {invalid} from './errors';
import type {ReceivedRequest} from './request';

type FormPart = {name: string; fileName?: string; bytes: Buffer};

const END_OF_HEADERS = '\r\n\r\n';

export function readForm({headers, bytes}: ReceivedRequest): FormPart[] {
  const boundary = /^multipart\/form-data;.*boundary="?([^";]+)/i.exec(headers['content-type'] ?? '')?.[1];
  if (!boundary) {
    throw invalid('form');
  }
  return split(Buffer.concat([Buffer.from('\r\n'), bytes]), `\r\n--${boundary}`).map(readPart);
}

/** What stands between two delimiters. A form that breaks off before its closing one is refused. */
function split(bytes: Buffer, delimiter: string): Buffer[] {
  const parts: Buffer[] = [];
  let start = bytes.indexOf(delimiter) + delimiter.length;
  while (bytes.toString('latin1', start, start + 2) !== '--') {
    const end = bytes.indexOf(delimiter, start);
    if (end < 0) {
      throw invalid('form');
    }
    parts.push(bytes.subarray(start, end));
    start = end + delimiter.length;
  }
  return parts;
}

function readPart(part: Buffer): FormPart {
  const end = part.indexOf(END_OF_HEADERS);
  const headers = part.toString('utf8', 0, Math.max(end, 0));
  const name = /; ?name="([^"]*)"/i.exec(headers)?.[1];
  if (name === undefined) {
    throw invalid('form');
  }
  return {
    name,
    fileName: /; ?filename="([^"]*)"/i.exec(headers)?.[1],
    bytes: part.subarray(end + END_OF_HEADERS.length),
  };
}
