import type {TextStyle, ViewStyle} from 'react-native';

/** The label's distance from the top of the box: while it rests inside, and while it straddles the border. */
export function getLabelPositions(box: ViewStyle, bigLabel: TextStyle, smallLabel: TextStyle): [number, number] {
  const points = (value: unknown) => (typeof value === 'number' ? value : 0);
  const innerHeight = points(box.height) || points(box.paddingTop) + points(box.paddingBottom) || points(box.padding);
  return [innerHeight / 2, -((bigLabel.fontSize ?? 16) + (smallLabel.fontSize ?? 10)) / 4];
}
