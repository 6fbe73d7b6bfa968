import {type RefObject, useLayoutEffect} from 'react';
import type {LayoutRectangle} from 'react-native';

import {useLatestCallback} from '@/utils/hooks/use_latest_callback';

export type TellSize = (event: {nativeEvent: {layout: LayoutRectangle; target: HTMLElement}}) => void;

const watched = new Map<Element, TellSize>();
let observer: ResizeObserver | undefined;
let changed: Array<{target: HTMLElement; layout: LayoutRectangle}> = [];

/**
 * Calls `onLayout` with the element's first size and each later one. All that changed in one frame are measured at the
 * moment when the page has just been laid out, and told together, so that React draws once. The toolkit measures each
 * by itself, after what the one before has changed, and so has a slow phone lay out the page for each of them.
 */
export function useSize(host: RefObject<HTMLElement | null>, onLayout: TellSize): void {
  const tell = useLatestCallback(onLayout);
  useLayoutEffect(() => {
    const element = host.current;
    if (!element) {
      return undefined;
    }
    const sizes = (observer ??= new ResizeObserver(measure));
    watched.set(element, tell);
    sizes.observe(element);
    return () => {
      watched.delete(element);
      sizes.unobserve(element);
    };
  }, [host, tell]);
}

function measure(entries: ResizeObserverEntry[]) {
  if (changed.length === 0) {
    setTimeout(reportSizes);
  }
  for (const {target} of entries) {
    if (target instanceof HTMLElement) {
      changed.push({target, layout: layoutOf(target)});
    }
  }
}

function reportSizes() {
  const sizes = changed;
  changed = [];
  for (const nativeEvent of sizes) {
    watched.get(nativeEvent.target)?.({nativeEvent});
  }
}

/** The element's place within its parent, without what a transform does to it. */
function layoutOf(element: HTMLElement): LayoutRectangle {
  const {offsetLeft, offsetTop, offsetWidth: width, offsetHeight: height, offsetParent, parentElement} = element;
  const [left, top] =
    parentElement && parentElement !== offsetParent
      ? [parentElement.offsetLeft, parentElement.offsetTop]
      : [-(offsetParent?.clientLeft ?? 0), -(offsetParent?.clientTop ?? 0)];
  return {x: offsetLeft - left, y: offsetTop - top, width, height};
}
