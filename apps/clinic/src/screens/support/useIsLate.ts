import { useEffect, useState } from 'react';

const PATIENCE_MS = 6000;

/** Whether something has been loading for longer than anybody should look at a spinner. */
export const useIsLate = (isWaiting: boolean) => {
  const [isLate, setIsLate] = useState(false);
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setTimeout(() => setIsLate(true), PATIENCE_MS);
    return () => {
      clearTimeout(timer);
      setIsLate(false);
    };
  }, [isWaiting]);
  return isLate;
};
