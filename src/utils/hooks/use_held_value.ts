import {useState} from 'react';

/** The value, but for as long as it is held the one of before. Give it one that stays the same object between drawings. */
export function useHeldValue<T>(value: T, isHeld: boolean): T {
  const [last, setLast] = useState(value);
  if (!isHeld && last !== value) {
    setLast(value);
  }
  return isHeld ? last : value;
}
