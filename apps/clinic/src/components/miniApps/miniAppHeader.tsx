import { createContext, type DependencyList, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { useIsAtLeast } from '../viewport';

type Slot = { header: ReactNode; setHeader: (header: ReactNode) => void };
const HeaderSlotContext = createContext<Slot | null>(null);

/** Holds the header that a screen inside a panel hands to the panel. */
export function MiniAppHeaderProvider({ children }: { children: ReactNode }) {
  const [header, setHeader] = useState<ReactNode>(null);
  const slot = useMemo(() => ({ header, setHeader }), [header]);
  return <HeaderSlotContext.Provider value={slot}>{children}</HeaderSlotContext.Provider>;
}

export const useIsMiniAppHosted = () => useContext(HeaderSlotContext) !== null;
export const useMiniAppHeaderSlot = (): ReactNode => useContext(HeaderSlotContext)?.header ?? null;

/** Shows an element in the panel's header row instead of in the screen; made anew when a dependency changes. */
export const usePublishMiniAppHeader = (element: ReactNode, dependencies: DependencyList) => {
  const setHeader = useContext(HeaderSlotContext)?.setHeader;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller says what its element depends on
  useEffect(() => {
    setHeader?.(element);
    return () => setHeader?.(null);
  }, [setHeader, ...dependencies]);
};

const AvailableContext = createContext(false);

/** Tells the screens beneath it whether a panel can be offered. */
export const MiniAppHostAvailableProvider = ({
  available = true,
  children,
}: {
  available?: boolean;
  children: ReactNode;
}) => <AvailableContext.Provider value={available}>{children}</AvailableContext.Provider>;

export const useCanHostMiniAppSidebar = () => useIsAtLeast('lg');
export const useIsMiniAppHostAvailable = () => {
  const isAvailable = useContext(AvailableContext);
  return useCanHostMiniAppSidebar() && isAvailable;
};
