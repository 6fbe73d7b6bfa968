import {useImperativeHandle, useRef, type ReactNode, type Ref, type RefObject} from 'react';
import UIManager, {type Measured} from 'react-native-web/dist/exports/UIManager';
import AccessibilityUtil from 'react-native-web/dist/modules/AccessibilityUtil';
import createDOMProps from 'react-native-web/dist/modules/createDOMProps';
import * as known from 'react-native-web/dist/modules/forwardedProps';
import useResponderEvents from 'react-native-web/dist/modules/useResponderEvents';
import {jsx} from 'react/jsx-runtime';

import {withHeldPress} from './held_press';
import {type TellSize, useSize} from './size';
import StyleSheet from './stylesheet';

export type ElementProps = {
  ref?: Ref<HTMLElement>;
  dir?: string;
  testID?: string;
  children?: ReactNode;
  [name: string]: unknown;
};

const ATTRIBUTES = {
  ...known.defaultProps,
  ...known.accessibilityProps,
  ...known.clickProps,
  ...known.focusProps,
  ...known.keyboardProps,
  ...known.mouseProps,
  ...known.touchProps,
  href: true,
  lang: true,
  onPointerDownCapture: true,
  onScroll: true,
  onWheel: true,
  pointerEvents: true,
};
/** Most elements have no other props than these. */
const PLAIN = {children: true, dir: true, ref: true, style: true, testID: true};
const WATCHED = /^onLayout$|Responder/;

/**
 * Draws a view or a text as its one element of the page. The toolkit's own components get every element ready for all
 * that can be asked of it, and most are asked for nothing but looks.
 */
export function useElement(Plain: 'div' | 'span', props: ElementProps, style: unknown[]): ReactNode {
  const host = useRef<HTMLElement>(null);
  let isPlain = true;
  let isWatched = false;
  for (const name in props) {
    if (props[name] !== undefined && !(name in PLAIN)) {
      isPlain &&= !(name in ATTRIBUTES);
      isWatched ||= Boolean(props[name]) && WATCHED.test(name);
    }
  }
  const ref = isWatched ? host : props.ref;

  let element;
  if (isPlain) {
    const [className, ownStyle] = StyleSheet(style);
    element = (
      <Plain ref={ref as Ref<never>} dir={props.dir} className={className} style={ownStyle} data-testid={props.testID}>
        {props.children}
      </Plain>
    );
  } else {
    const attributes = attributesOf(props, style);
    attributes.ref = ref;
    const tag = AccessibilityUtil.propsToAccessibilityComponent(attributes) ?? (props.href ? 'a' : Plain);
    const pageProps = createDOMProps(tag, attributes);
    if (pageProps.disabled) {
      // The browser would take the focus from a disabled button, though most are back soon. `aria-disabled` stays.
      pageProps.disabled = undefined;
    }
    // Written as JSX, the element would copy the props.
    element = jsx(tag as 'div', pageProps);
  }
  if (!isWatched) {
    return element;
  }
  // `Watch` stands beside the element, not around it. Otherwise React would make a new element when it comes or goes.
  return (
    <>
      {element}
      <Watch host={host} props={props} />
    </>
  );
}

function attributesOf(props: ElementProps, style: unknown[]): Record<string, unknown> {
  const attributes: Record<string, unknown> = {style};
  for (const name in props) {
    if (name in ATTRIBUTES) {
      attributes[name] = props[name];
    }
  }
  return attributes;
}

function Watch({host, props}: {host: RefObject<HTMLElement | null>; props: ElementProps}) {
  useImperativeHandle(props.ref, () => host.current as HTMLElement, [host]);
  useResponderEvents(host, props.onStartShouldSetResponder ? withHeldPress(props) : props);
  return props.onLayout ? <Size host={host} onLayout={props.onLayout as TellSize} /> : null;
}

function Size({host, onLayout}: {host: RefObject<HTMLElement | null>; onLayout: TellSize}) {
  useSize(host, onLayout);
  return null;
}

// Adds the methods that views have on a phone.
Object.assign(HTMLElement.prototype, {
  measure(this: HTMLElement, tell: Measured) {
    UIManager.measure(this, tell);
  },
  measureInWindow(this: HTMLElement, tell: Measured) {
    UIManager.measureInWindow(this, tell);
  },
  measureLayout(this: HTMLElement, above: HTMLElement, tell: Measured, fail: () => void) {
    UIManager.measureLayout(this, above, fail, tell);
  },
});
