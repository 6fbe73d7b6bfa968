import {createContext, type ReactNode, use, useLayoutEffect, useState} from 'react';

import {createStore} from '@/utils/store';

/** What the button in a screen's header does, as long as it can be pressed. */
const createAction = () => createStore<(() => void) | undefined>(undefined);

const HeaderActionContext = createContext(createAction());

/** Wraps each screen, so that its fields can press the button in its header. */
export function HeaderActionProvider({children}: {children: ReactNode}) {
  const [action] = useState(createAction);
  return <HeaderActionContext value={action}>{children}</HeaderActionContext>;
}

/** Called by the button. Pass the same `press` at each render, and `undefined` while the button is disabled. */
export function useHeaderAction(press: (() => void) | undefined): void {
  const action = use(HeaderActionContext);
  useLayoutEffect(() => {
    action.set(press);
    return () => action.set(undefined);
  }, [action, press]);
}

/** Returns a function that presses the header's button, for Enter in a field of one line. */
export function useHeaderPress(): () => void {
  const action = use(HeaderActionContext);
  return () => action.get()?.();
}
