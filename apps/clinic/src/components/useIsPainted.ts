import { startTransition, useEffect, useState } from 'react';

/**
 * False until the screen around it has been painted: for parts that are slow to render, and that nobody waits for. With
 * `isReady`, also until that was true once, for example until the rows beside it are read.
 */
export const useIsPainted = (isReady = true) => {
  const [isPainted, setIsPainted] = useState(false);
  useEffect(() => {
    if (isReady) startTransition(() => setIsPainted(true));
  }, [isReady]);
  return isPainted;
};
