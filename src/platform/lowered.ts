import {Platform, type ViewStyle} from 'react-native';

/** Lowers a view within a text. A browser's line then makes room for it, which a phone's cannot. */
export function loweredBy(points: number): ViewStyle {
  return Platform.OS === 'web'
    ? // The toolkit's type knows only the phone's values.
      ({verticalAlign: `${-points}px`} as ViewStyle)
    : {transform: [{translateY: points}]};
}
