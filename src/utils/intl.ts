import {createIntl, type IntlConfig, type IntlShape, type MessageDescriptor, type PrimitiveType} from 'react-intl';

import {DEFAULT_LOCALE, getIntlConfig} from './locale';
import {createStore} from './store';
import {directionMarkOf, isolated, isRightToLeft} from './text_direction';

type Values = Record<string, PrimitiveType>;

/** The language of the account on screen, or before a sign-in the device's. */
export const spokenLocale = createStore(DEFAULT_LOCALE);

const shapes = new Map<string, {messages: IntlConfig['messages']; intl: IntlShape}>();

/** The formatter for messages of a locale, in screens and elsewhere. Dates are in `timeZone`, else in the device's. */
export function getIntlShape(locale: string = spokenLocale.get(), timeZone?: string): IntlShape {
  const config = {...getIntlConfig(locale), timeZone};
  const key = `${config.locale} ${timeZone}`;
  const known = shapes.get(key);
  // The translations may be loaded only after the first screen.
  if (known && known.messages === config.messages) {
    return known.intl;
  }
  const intl = wordingOnce(createIntl(config));
  shapes.set(key, {messages: config.messages, intl});
  return intl;
}

/** Some languages have another text if the reader is among the people ("Vous et Max avez"). Its id ends in "_you". */
export function formForReader<Message extends MessageDescriptor>(
  message: Message,
  includesReader: boolean,
  intl: IntlShape,
): Message {
  const id = `${String(message.id)}_you`;
  return includesReader && intl.messages[id] ? {...message, id} : message;
}

/** Keeps the texts without arguments. All rows of a list use the same labels, and formatting them is slow. */
function wordingOnce(intl: IntlShape): IntlShape {
  const texts = new Map<string | undefined, string>();
  function formatMessage(message: MessageDescriptor, values?: Values, options?: {ignoreTag?: boolean}): string {
    if (values || options) {
      const text = intl.formatMessage(message, isolateNames(values), options);
      // If a value is a view, the result is a list and not a text.
      return typeof text === 'string' && isRightToLeft(text) ? directionMarkOf(intl.locale) + text : text;
    }
    const text = texts.get(message.id) ?? intl.formatMessage(message);
    texts.set(message.id, text);
    return text;
  }
  return {...intl, formatMessage: formatMessage as IntlShape['formatMessage']};
}

function isolateNames(values?: Values): Values | undefined {
  const isTurning = (value: unknown) => typeof value === 'string' && isRightToLeft(value);
  if (!values || !Object.values(values).some(isTurning)) {
    return values;
  }
  return Object.fromEntries(
    Object.entries(values).map(([key, value]) => [key, isTurning(value) ? isolated(String(value)) : value]),
  );
}
