import type {ElementProps} from './element';

type TouchEvent = {currentTarget: HTMLElement; nativeEvent: {type?: string}};
type Handler = ((event: TouchEvent) => unknown) | undefined;

/** Where the pressed element stands. Unknown once a list has scrolled by itself, until that scroll is reported. */
let place: DOMRect | undefined;

/**
 * Lets a press go on while a list scrolls by itself, as when messages come or change. The toolkit would end it with any
 * scroll around it. Only a scroll by the user takes the pressed element away.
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

/** Called by a list that is about to scroll by itself. */
export function holdPressThroughScroll(): void {
  place = undefined;
}

function hasMoved(element: HTMLElement): boolean {
  const now = element.getBoundingClientRect();
  place ??= now;
  return Math.hypot(now.x - place.x, now.y - place.y) >= 1;
}
