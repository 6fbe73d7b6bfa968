import {createIntl, type IntlConfig, type IntlShape, type MessageDescriptor, type PrimitiveType} from 'react-intl';

import {DEFAULT_LOCALE, getIntlConfig} from './locale';
import {createStore} from './store';
import {directionMarkOf, isolated, isRightToLeft} from './text_direction';

type Values = Record<string, PrimitiveType>;

/** The language of the account on screen, or before a sign-in the device's. */
export const spokenLocale = createStore(DEFAULT_LOCALE);

const shapes = new Map<string, {messages: IntlConfig['messages']; intl: IntlShape}>();

/** The message formatter of a locale, for all screens and for code outside them. Its dates are in the zone, or the device's. */
export function getIntlShape(locale: string = spokenLocale.get(), timeZone?: string): IntlShape {
  const config = {...getIntlConfig(locale), timeZone};
  const key = `${config.locale} ${timeZone}`;
  const known = shapes.get(key);
  // The texts may come later than the first screen.
  if (known && known.messages === config.messages) {
    return known.intl;
  }
  const intl = wordingOnce(createIntl(config));
  shapes.set(key, {messages: config.messages, intl});
  return intl;
}

/** Every row of a list asks for the same labels, and even a text without arguments is long in the making. */
function wordingOnce(intl: IntlShape): IntlShape {
  const texts = new Map<string | undefined, string>();
  function formatMessage(message: MessageDescriptor, values?: Values, options?: {ignoreTag?: boolean}): string {
    if (values || options) {
      const text = intl.formatMessage(message, isolateNames(values), options);
      // With views among the values it is a list.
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
