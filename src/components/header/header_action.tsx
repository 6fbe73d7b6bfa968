import {createContext, type ReactNode, use, useLayoutEffect, useState} from 'react';

import {createStore} from '@/utils/store';

/** What the button in a screen's header does, as long as it can be pressed. */
const createAction = () => createStore<(() => void) | undefined>(undefined);

const HeaderActionContext = createContext(createAction());

/** Stands around each screen. */
export function HeaderActionProvider({children}: {children: ReactNode}) {
  const [action] = useState(createAction);
  return <HeaderActionContext value={action}>{children}</HeaderActionContext>;
}

/** For the button itself. Keep `press` the same between drawings; none while it cannot be pressed. */
export function useHeaderAction(press: (() => void) | undefined): void {
  const action = use(HeaderActionContext);
  useLayoutEffect(() => {
    action.set(press);
    return () => action.set(undefined);
  }, [action, press]);
}

/** For fields of one line, in which Enter does the same as the button. */
export function useHeaderPress(): () => void {
  const action = use(HeaderActionContext);
  return () => action.get()?.();
}
