import {useMemo, useState} from 'react';

import type {ScreenName} from '@/constants/screens';
import {encodeParam, useRouteParams} from '@/platform/router';
import {generateId} from '@/utils/ids';
import {safeParseJSON} from '@/utils/json';

import type {PropsOf} from './screen_props';

const KEY_MARK = '~';
// Far more than all open routes hold together.
const MOST_KEPT = 500;

// In a browser, parameters stand in the address bar and the history. Secrets, message texts and whole forms must not.
const keptTexts = new Map<string, string>();

/** A value without a JSON text, such as a function, does not travel. */
export function propsToParams(props: object = {}): Record<string, string> {
  const params: Record<string, string> = {};
  for (const [name, value] of Object.entries(props)) {
    const text: string | undefined = JSON.stringify(value);
    if (text !== undefined) {
      params[name] = mayStandInAddress(name, value) ? encodeParam(value) : keep(text);
    }
  }
  return params;
}

/** The props that the route was opened with. Each stays the same object until its own text changes. */
export function usePropsFromParams<Screen extends ScreenName = never>(): PropsOf<Screen> {
  const params = useRouteParams();
  const [read] = useState(rememberingReader);
  return useMemo(
    () => Object.fromEntries(Object.entries(params).map(([name, param]) => [name, read(param)])) as PropsOf<Screen>,
    [params, read],
  );
}

function mayStandInAddress(name: string, value: unknown) {
  if (typeof value === 'string') {
    // A login id is typed by hand, and now and then it is the password.
    return name !== 'loginId' && /(^id|Id)$/.test(name) && /^[\w-]{0,64}$/.test(value);
  }
  return typeof value === 'number' || typeof value === 'boolean';
}

/** The same text gets the same key, so that a route which is given it again sees no change. */
function keep(text: string): string {
  const key = [...keptTexts].find(([, kept]) => kept === text)?.[0] ?? KEY_MARK + generateId();
  keptTexts.delete(key);
  keptTexts.set(key, text);
  if (keptTexts.size > MOST_KEPT) {
    const [oldest] = keptTexts.keys();
    keptTexts.delete(oldest);
  }
  return key;
}

function rememberingReader() {
  const values = new Map<string, unknown>();
  return (param: string) => {
    if (!values.has(param)) {
      values.set(param, safeParseJSON(param.startsWith(KEY_MARK) ? keptTexts.get(param) : param));
    }
    return values.get(param);
  };
}
