import { useEffect, useState } from 'react';

/** The value, once it has stayed the same for a while. */
export const useDebouncedValue = <Value>(value: Value, delayMs: number): Value => {
  const [held, setHeld] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setHeld(value), Math.max(0, delayMs));
    return () => clearTimeout(timer);
  }, [value, delayMs]);
  return delayMs > 0 ? held : value;
};
