import {useEffect} from 'react';
import {type SharedValue, useSharedValue} from 'react-native-reanimated';

export function useAutocompleteDefaultAnimatedValues(position: number, availableSpace: number) {
  return [useFollowing(position), useFollowing(availableSpace)] as const;
}

function useFollowing(value: number): SharedValue<number> {
  const shared = useSharedValue(value);
  useEffect(() => shared.set(value), [shared, value]);
  return shared;
}
