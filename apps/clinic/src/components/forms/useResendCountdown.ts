import { useEffect, useReducer } from 'react';

/** The whole seconds until a moment, such as that from which another code can be sent; 0 once it has passed. */
export const useResendCountdown = (until: Date | number | null | undefined): number => {
  const end = until?.valueOf() ?? 0;
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (end <= Date.now()) return;
    const timer = setInterval(() => {
      drawAgain();
      if (end <= Date.now()) clearInterval(timer);
    }, 1000);
    return () => clearInterval(timer);
  }, [end]);
  return Math.max(0, Math.ceil((end - Date.now()) / 1000));
};
