import { useEffect, useEffectEvent, useState } from 'react';

/**
 * Whether a list shows all data of the clinic. Once the sync `isComplete`, the list is read once more: only after that,
 * a list without rows means that there are none.
 */
export const useIsReadWhole = (isComplete: boolean, reload: () => Promise<unknown>): boolean => {
  const [isRead, setIsRead] = useState(isComplete);
  const readAgain = useEffectEvent(() => {
    if (!isRead) void reload().finally(() => setIsRead(true));
  });
  useEffect(() => {
    if (isComplete) readAgain();
    else setIsRead(false);
  }, [isComplete]);
  return isComplete && isRead;
};
