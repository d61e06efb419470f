import { useGlobalSearchParams, useIsFocused, useLocalSearchParams, usePathname, useRouter } from 'expo-router';
import { createContext, type ReactNode, useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react';
import type { RouteParams } from './pickOwnParams';

type Change = Record<string, string | undefined>;
export type Address = {
  params: RouteParams;
  setParams: (change: Change) => void;
  /** Whether the screen is in front, so that the address is its own. */
  isFocused: boolean;
};

const AddressContext = createContext<Address | null>(null);

/** The address in which a screen keeps its filters: its route's, unless one of the providers below is around it. */
export const useAddress = (): Address => {
  const params = useLocalSearchParams();
  const { setParams } = useRouter();
  const isFocused = useIsFocused();
  return useContext(AddressContext) ?? { params, setParams, isFocused };
};

const PagePathContext = createContext<string | null>(null);

/**
 * The path of the address, for whatever may stand on a page with a `PageAddress`. Browsers keep the pages that others
 * cover: their own path stays the same there, so that they aren't drawn again with each new address.
 */
export const usePagePath = (): string =>
  // biome-ignore lint/correctness/useHookAtTopLevel: nothing moves into such a page, or out of it
  useContext(PagePathContext) ?? usePathname();

/** The path of the address, or while another page has it, what it was last below `basePath`. */
export const useLastPathBelow = (basePath: string): string => {
  const pathname = usePathname();
  const [last, setLast] = useState(basePath);
  if (!`${pathname}/`.startsWith(`${basePath}/`)) return last;
  if (last !== pathname) setLast(pathname);
  return pathname;
};

type PageProps = {
  /** The address with which those of all the page's tabs begin. */
  basePath: string;
  children: ReactNode;
};

/** For a page that a layout draws: the router gives the parameters of an address only to the innermost route. */
export function PageAddress({ basePath, children }: PageProps) {
  const current = useGlobalSearchParams();
  const router = useRouter();
  // A page that was just opened gets its tab's route in a moment. Parameters set before that could never be cleared.
  const isOpen = useRef(false);
  useEffect(() => {
    const timer = setTimeout(() => {
      isOpen.current = true;
    });
    return () => clearTimeout(timer);
  }, []);
  const setParams = useCallback(
    (change: Change) => {
      if (isOpen.current) router.setParams(change);
      else setTimeout(() => router.setParams(change));
    },
    [router],
  );
  const path = useLastPathBelow(basePath);
  const isFocused = path === usePathname();
  const [last, setLast] = useState<RouteParams>({});
  if (isFocused && last !== current) setLast(current);
  const params = isFocused ? current : last;
  const address = useMemo(() => ({ params, setParams, isFocused }), [params, setParams, isFocused]);
  return (
    <AddressContext.Provider value={address}>
      <PagePathContext.Provider value={path}>{children}</PagePathContext.Provider>
    </AddressContext.Provider>
  );
}

/** For a page that stands beside another one, to which the address belongs. */
export function EmbeddedAddress({ children }: { children: ReactNode }) {
  const [params, setAll] = useState<RouteParams>({});
  const setParams = useCallback((change: Change) => setAll((before) => ({ ...before, ...change })), []);
  const isFocused = useIsFocused();
  const address = useMemo(() => ({ params, setParams, isFocused }), [params, setParams, isFocused]);
  return <AddressContext.Provider value={address}>{children}</AddressContext.Provider>;
}
