import {useMemo, useState} from 'react';

import type {ScreenName} from '@/constants/screens';
import {encodeParam, useRouteParams} from '@/platform/router';
import {generateId} from '@/utils/ids';
import {safeParseJSON} from '@/utils/json';

import type {PropsOf} from './screen_props';

const KEY_MARK = '~';
// Far more than all open routes hold together.
const MOST_KEPT = 500;

// A browser shows parameters in the address bar and keeps them in its history. So secrets, message texts and whole
// forms stay here, and the parameter is only a key.
const keptTexts = new Map<string, string>();

/** Leaves out values that have no JSON text, such as functions. */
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
    // Login ids are typed by hand, and sometimes that is a password.
    return name !== 'loginId' && /(^id|Id)$/.test(name) && /^[\w-]{0,64}$/.test(value);
  }
  return typeof value === 'number' || typeof value === 'boolean';
}

/** Equal texts get the same key, so that a route which is opened with them again sees no change. */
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
