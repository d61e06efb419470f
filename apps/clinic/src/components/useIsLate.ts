import { useEffect, useState } from 'react';

const LATE_AFTER_MS = 300;

/** True once a wait is long enough that the user must be told of it. */
export const useIsLate = (isWaiting: boolean) => {
  const [isLate, setIsLate] = useState(false);
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setTimeout(() => setIsLate(true), LATE_AFTER_MS);
    return () => {
      clearTimeout(timer);
      setIsLate(false);
    };
  }, [isWaiting]);
  return isLate;
};
