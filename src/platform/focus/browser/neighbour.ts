export type Direction = 'up' | 'down' | 'left' | 'right';
type Box = Pick<DOMRect, 'top' | 'bottom' | 'left' | 'right'>;
type Placed = {getBoundingClientRect(): Box};

/** Neighbours may overlap by so much, like the pictures of a stack. */
const OVERLAP = 8;
/** How much it counts against a neighbour that it is out of line. */
const MISALIGNMENT_WEIGHT = 0.25;
/** Less than a row's height, so that a switch at the far end of its row is not passed over. */
const MAX_MISALIGNMENT = 32;

/** The nearest of the others that lies straight in that direction. */
export function neighbourOf<Control extends Placed>(from: Placed, direction: Direction, others: Control[]) {
  const origin = facingDown(from.getBoundingClientRect(), direction);
  let nearest: {control: Control; distance: number} | undefined;
  for (const control of others) {
    const {top, bottom, left, right} = facingDown(control.getBoundingClientRect(), direction);
    const gap = top - origin.bottom;
    const isAhead = gap > -OVERLAP && bottom > origin.bottom && left < origin.right && right > origin.left;
    const distance = gap + Math.min(MISALIGNMENT_WEIGHT * Math.abs(left - origin.left), MAX_MISALIGNMENT);
    if (isAhead && distance < (nearest?.distance ?? Infinity)) {
      nearest = {control, distance};
    }
  }
  return nearest?.control;
}

/** Mirrors the page so that the direction points down. */
function facingDown({top, bottom, left, right}: Box, direction: Direction): Box {
  switch (direction) {
    case 'down':
      return {top, bottom, left, right};
    case 'up':
      return {top: -bottom, bottom: -top, left, right};
    case 'right':
      return {top: left, bottom: right, left: top, right: bottom};
    case 'left':
      return {top: -right, bottom: -left, left: top, right: bottom};
  }
}
