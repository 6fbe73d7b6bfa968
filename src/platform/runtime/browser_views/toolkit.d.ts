// What these views take of the toolkit. It has no types for it.

declare module 'react-native-web/dist/exports/StyleSheet' {
  const sheet: {create<Styles extends Record<string, object>>(styles: Styles): Styles};
  export default sheet;
}

declare module 'react-native-web/dist/exports/StyleSheet/index.js' {
  const sheet: {
    (styles: unknown, options?: object): [className: string, style?: object];
    create(styles: Record<string, object>): void;
  };
  export default sheet;
}

declare module 'react-native-web/dist/exports/Text/TextAncestorContext' {
  const context: import('react').Context<boolean>;
  export default context;
}

declare module 'react-native-web/dist/exports/UIManager' {
  export type Measured = (x: number, y: number, width: number, height: number) => void;
  const manager: {
    measure(element: HTMLElement, tell: Measured): void;
    measureInWindow(element: HTMLElement, tell: Measured): void;
    measureLayout(element: HTMLElement, above: HTMLElement, fail: () => void, tell: Measured): void;
  };
  export default manager;
}

declare module 'react-native-web/dist/modules/AccessibilityUtil' {
  const util: {propsToAccessibilityComponent(props: object): string | undefined};
  export default util;
}

declare module 'react-native-web/dist/modules/createDOMProps' {
  export default function createDOMProps(tag: string, props: object): {disabled?: boolean};
}

declare module 'react-native-web/dist/modules/forwardedProps' {
  type Names = Record<string, true>;
  export const defaultProps: Names;
  export const accessibilityProps: Names;
  export const clickProps: Names;
  export const focusProps: Names;
  export const keyboardProps: Names;
  export const mouseProps: Names;
  export const touchProps: Names;
}

declare module 'react-native-web/dist/modules/usePressEvents/PressResponder' {
  type Handler = (event: object) => void;
  export default class PressResponder {
    constructor(config: object);
    configure(config: object): void;
    getEventHandlers(): {onClick: Handler; onContextMenu: Handler; onKeyDown: Handler};
    reset(): void;
  }
}

declare module 'react-native-web/dist/modules/useResponderEvents' {
  export default function useResponderEvents(
    element: import('react').RefObject<HTMLElement | null>,
    tell: object,
  ): void;
}
