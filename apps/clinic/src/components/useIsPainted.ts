import { startTransition, useEffect, useState } from 'react';

/**
 * False until the screen around it has been painted: for what costs time to draw, and is not what somebody waits for.
 * With `isReady`, also until that was true once, as when the rows beside it had to be read first.
 */
export const useIsPainted = (isReady = true) => {
  const [isPainted, setIsPainted] = useState(false);
  useEffect(() => {
    if (isReady) startTransition(() => setIsPainted(true));
  }, [isReady]);
  return isPainted;
};
