import { useEffect, useState } from 'react';

const LATE_AFTER_MS = 300;

/** True once something has been waited for so long that it must be said. */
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
