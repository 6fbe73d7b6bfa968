import {useState} from 'react';

/** The value, or while `isHeld` the previous one. The value must stay the same object between drawings. */
export function useHeldValue<T>(value: T, isHeld: boolean): T {
  const [last, setLast] = useState(value);
  if (!isHeld && last !== value) {
    setLast(value);
  }
  return isHeld ? last : value;
}
