import type {Mail, SharedText} from './index';

/** The system's sheet takes one text, so the address goes into it. */
export function wholeText({message = '', url = ''}: SharedText): string {
  return [message, message.includes(url) ? '' : url].filter(Boolean).join('\n');
}

export function mailAddress({to = '', subject, body}: Mail): string {
  const recipient = encodeURIComponent(to).replaceAll('%40', '@');
  return `mailto:${recipient}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
}
