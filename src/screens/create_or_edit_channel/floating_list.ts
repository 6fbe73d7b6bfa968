const GAP_ABOVE = 5;
const GAP_BELOW = 10;

export type FloatingListPlace = {
  growDown: boolean;
  /** From the area's top to the list's top when it grows down, otherwise from bottom to bottom. */
  position: number;
  availableSpace: number;
};

/** Puts a list on that side of a field which has more room. `field.top` is counted from the top of the area. */
export function placeFloatingList(
  field: {top: number; height: number},
  areaHeight: number,
  keyboardOverlap: number,
): FloatingListPlace {
  const bottom = field.top + field.height;
  const above = field.top - GAP_ABOVE;
  const below = areaHeight - keyboardOverlap - bottom - GAP_BELOW;
  return below > above
    ? {growDown: true, position: bottom, availableSpace: below}
    : {growDown: false, position: areaHeight - above, availableSpace: above};
}
