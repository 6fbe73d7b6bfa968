import {useState} from 'react';

/** A state that a view may change by itself, and that takes on the given value whenever that changes. */
export function useGivenState<T>(given: T) {
  const [value, setValue] = useState(given);
  const [lastGiven, setLastGiven] = useState(given);
  if (given !== lastGiven) {
    setLastGiven(given);
    setValue(given);
  }
  return [value, setValue] as const;
}
