import { useEffect, useEffectEvent, useState } from 'react';

/**
 * Whether a list shows all that the clinic has. When the last of it has come (`isComplete`), the list has yet to read it:
 * until then, a list without rows says nothing.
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
