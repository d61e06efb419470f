import { createContext, type ReactNode, useContext, useEffect } from 'react';
import { useIsTabInFront } from '#/components/tabs/tabInFront';

type SetControls = (controls: ReactNode) => void;

const AccountHeaderContext = createContext<SetControls | null>(null);
/** Null where the page's header has no room for more. */
export const AccountHeaderProvider = AccountHeaderContext.Provider;

/** Puts controls of the shown tab into the page's header, and says whether they are there. */
export const useInAccountHeader = (controls: ReactNode): boolean => {
  const setControls = useContext(AccountHeaderContext);
  const isInFront = useIsTabInFront();
  // Runs only when the tab leaves, since `setControls` doesn't change with the controls: so it doesn't clear what the
  // next tab has set.
  useEffect(() => (isInFront ? () => setControls?.(null) : undefined), [isInFront, setControls]);
  useEffect(() => {
    if (isInFront) setControls?.(controls);
  });
  return setControls !== null;
};
