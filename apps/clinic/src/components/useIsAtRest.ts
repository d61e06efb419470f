import { useEffect, useState } from 'react';
import { whenIdle } from './lazyPart';
import { useIsPainted } from './useIsPainted';

/** False until the screen around it has been painted and the application is idle: for work that is done in advance. */
export const useIsAtRest = () => {
  const isPainted = useIsPainted();
  const [isAtRest, setIsAtRest] = useState(false);
  useEffect(() => {
    if (!isPainted) return;
    let isOver = false;
    void whenIdle().then(() => !isOver && setIsAtRest(true));
    return () => {
      isOver = true;
    };
  }, [isPainted]);
  return isAtRest;
};
