import {
  createContext,
  type DependencyList,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useState,
} from 'react';
import { useIsAtLeast } from '../viewport';

type Slot = {
  header: ReactNode;
  /** Returns a function that removes the header again and restores the one before. */
  publish: (header: ReactNode) => () => void;
};
const HeaderSlotContext = createContext<Slot | null>(null);

/** Holds the header that a screen within a panel publishes for the panel to show. */
export function MiniAppHeaderProvider({ children }: { children: ReactNode }) {
  const [published, setPublished] = useState<readonly { header: ReactNode }[]>([]);
  const publish = useCallback((header: ReactNode) => {
    const entry = { header };
    setPublished((entries) => [...entries, entry]);
    return () => setPublished((entries) => entries.filter((other) => other !== entry));
  }, []);
  const header = published.at(-1)?.header ?? null;
  const slot = useMemo(() => ({ header, publish }), [header, publish]);
  return <HeaderSlotContext.Provider value={slot}>{children}</HeaderSlotContext.Provider>;
}

export const useIsMiniAppHosted = () => useContext(HeaderSlotContext) !== null;
export const useMiniAppHeaderSlot = (): ReactNode => useContext(HeaderSlotContext)?.header ?? null;

/** Shows an element in the header row of the panel instead of the screen. It is updated when a dependency changes. */
export const usePublishMiniAppHeader = (element: ReactNode, dependencies: DependencyList) => {
  const publish = useContext(HeaderSlotContext)?.publish;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller says what its element depends on
  useEffect(() => publish?.(element), [publish, ...dependencies]);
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
/** Whether a panel can be opened beside this screen, or is open around it. */
export const useIsMiniAppHostAvailable = () => {
  const isAvailable = useContext(AvailableContext);
  const isHosted = useIsMiniAppHosted();
  return (useCanHostMiniAppSidebar() || isHosted) && isAvailable;
};
