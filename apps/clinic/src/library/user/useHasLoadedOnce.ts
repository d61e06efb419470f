import { useState } from 'react';

/** False until `isLoading` has been false once, then true for as long as the caller is mounted. */
export const useHasLoadedOnce = (isLoading: boolean) => {
  const [hasLoaded, setHasLoaded] = useState(!isLoading);
  if (!hasLoaded && !isLoading) setHasLoaded(true);
  return hasLoaded || !isLoading;
};
