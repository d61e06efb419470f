import { startTransition, useEffect, useState } from 'react';

/** False until the screen around it has been painted: for what costs time to draw, and is not what somebody waits for. */
export const useIsPainted = () => {
  const [isPainted, setIsPainted] = useState(false);
  useEffect(() => startTransition(() => setIsPainted(true)), []);
  return isPainted;
};
