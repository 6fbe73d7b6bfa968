import type {Mail, SharedText} from './index';

/** The system's sheet takes one text, so the address goes into it. */
export function wholeText({message = '', url = ''}: SharedText): string {
  return [message, message.includes(url) ? '' : url].filter(Boolean).join('\n');
}

export function mailAddress({to = '', subject, body}: Mail): string {
  const recipient = encodeURIComponent(to).replaceAll('%40', '@');
  return `mailto:${recipient}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
}

/** Spreadsheets still write the old encoding of Windows, and UTF-16 where one asks them for Unicode. */
export function readableText(bytes: ArrayBuffer): string {
  const decode = (encoding: string) => new TextDecoder(encoding).decode(bytes);
  const text = decode('utf-8');
  if (text.startsWith('\ufffd\ufffd') && text.includes('\0')) {
    return decode('utf-16le');
  }
  // A text with any readable accent is in UTF-8, though a part of it may be damaged.
  return text.includes('\ufffd') && !/[\u0080-\ufffc]/.test(text) ? decode('windows-1252') : text;
}
