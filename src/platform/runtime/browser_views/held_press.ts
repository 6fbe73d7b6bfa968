import type {ElementProps} from './element';

type TouchEvent = {currentTarget: HTMLElement; nativeEvent: {type?: string}};
type Handler = ((event: TouchEvent) => unknown) | undefined;

/** Where the pressed element stands. Unknown once a list has moved it, until that scroll is told of. */
let place: DOMRect | undefined;

/**
 * The toolkit ends a press with any scroll around it. But a list scrolls by itself too, when messages come or change, and
 * through that the press goes on. Only a scroll by the user takes the pressed element away.
 */
export function withHeldPress(props: ElementProps): ElementProps {
  const onGrant = props.onResponderGrant as Handler;
  const onTerminationRequest = props.onResponderTerminationRequest as Handler;
  return {
    ...props,
    onResponderGrant(event: TouchEvent) {
      place = event.currentTarget.getBoundingClientRect();
      onGrant?.(event);
    },
    onResponderTerminationRequest: (event: TouchEvent) =>
      (event.nativeEvent.type !== 'scroll' || hasMoved(event.currentTarget)) && onTerminationRequest?.(event) !== false,
  };
}

/** For a list that is about to scroll by itself. */
export function holdPressThroughScroll(): void {
  place = undefined;
}

function hasMoved(element: HTMLElement): boolean {
  const now = element.getBoundingClientRect();
  place ??= now;
  return Math.hypot(now.x - place.x, now.y - place.y) >= 1;
}
