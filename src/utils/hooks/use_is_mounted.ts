import {type RefObject, useEffect, useRef} from 'react';

/** For work that outlasts its view, and must then do nothing more. */
export function useIsMounted(): RefObject<boolean> {
  const isMounted = useRef(false);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);
  return isMounted;
}
