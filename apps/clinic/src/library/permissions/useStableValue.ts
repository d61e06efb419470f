import { useRef } from 'react';

/** The first value that came with this key: callers may make a new object at every drawing. */
export const useStableValue = <Value>(key: string, value: Value): Value => {
  const kept = useRef({ key, value });
  if (kept.current.key !== key) kept.current = { key, value };
  return kept.current.value;
};
