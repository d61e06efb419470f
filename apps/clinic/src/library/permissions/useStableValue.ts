import { useRef } from 'react';

/** Returns the first value that came with this key, for callers that create a new object at every render. */
export const useStableValue = <Value>(key: string, value: Value): Value => {
  const kept = useRef({ key, value });
  if (kept.current.key !== key) kept.current = { key, value };
  return kept.current.value;
};
