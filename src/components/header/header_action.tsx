import {createContext, type ReactNode, use, useLayoutEffect, useState} from 'react';

import {keyboard} from '@/platform/keyboard';
import {createStore} from '@/utils/store';

/** Enter leads only to fields for text, which give a `focus`. */
type FormField = {focus?: () => void};

const createForm = () => ({
  /** What the button in a screen's header does, as long as it can be pressed. */
  action: createStore<(() => void) | undefined>(undefined),
  /** The screen's fields, from the first to the last. */
  fields: new Set<FormField>(),
});

const FormContext = createContext(createForm());

/** Wraps each screen, so that its fields can press the button in its header. */
export function HeaderActionProvider({children}: {children: ReactNode}) {
  const [form] = useState(createForm);
  return <FormContext value={form}>{children}</FormContext>;
}

/** Called by the button. Pass the same `press` at each render, and `undefined` while the button is disabled. */
export function useHeaderAction(press: (() => void) | undefined): void {
  const {action} = use(FormContext);
  useLayoutEffect(() => {
    action.set(press);
    return () => action.set(undefined);
  }, [action, press]);
}

/** Returns a function that presses the header's button, for Enter in a lone field of one line. */
export function useHeaderPress(): () => void {
  const {action} = use(FormContext);
  return () => action.get()?.();
}

/**
 * Counts a field among those of its screen, and returns what Enter does in it: it presses the header's button. With a
 * keyboard on the screen, people expect Enter to lead to the next field, so there it presses the button only in the
 * last one.
 */
export function useFormField(focus?: () => void): () => void {
  const {fields} = use(FormContext);
  const pressHeader = useHeaderPress();
  const [field] = useState<FormField>({focus});
  useLayoutEffect(() => {
    fields.add(field);
    return () => void fields.delete(field);
  }, [fields, field]);

  return () => {
    const following = [...fields].slice([...fields].indexOf(field) + 1);
    if (following.length > 0 && keyboard.isOnScreen()) {
      following[0].focus?.();
    } else {
      pressHeader();
    }
  };
}
