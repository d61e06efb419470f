import { createContext, type ReactNode, useContext, useEffect } from 'react';
import { useIsTabInFront } from '#/components/tabs/tabInFront';

type Place = (controls: ReactNode) => void;

const AccountHeaderContext = createContext<Place | null>(null);
/** Null where the page's header has no room for more. */
export const AccountHeaderProvider = AccountHeaderContext.Provider;

/** Puts controls of the shown tab into the page's header, and says whether they are there. */
export const useInAccountHeader = (controls: ReactNode): boolean => {
  const place = useContext(AccountHeaderContext);
  const isInFront = useIsTabInFront();
  // The context holds nothing but `place`, which doesn't change with the controls. So this cleanup runs only when the
  // tab leaves, and doesn't clear what the next tab has set.
  useEffect(() => (isInFront ? () => place?.(null) : undefined), [isInFront, place]);
  useEffect(() => {
    if (isInFront) place?.(controls);
  });
  return place !== null;
};
