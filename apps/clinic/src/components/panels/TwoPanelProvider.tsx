import { type Href, usePathname, useRouter, useSegments } from 'expo-router';
import { createContext, type ReactNode, useContext, useEffect, useMemo, useRef, useState } from 'react';
import { useDevicePosture } from '#/library/posture/devicePosture';
import { useIsMobile } from '../viewport';

type PanelName = 'side' | 'main';
export type TwoPanelConfig = {
  sideOnly: {
    /** The path of the list itself, such as "/patients". */
    index: string;
    /** Whether the list is preferred on a further path, too. Narrow screens go on from there to `index`. */
    additionalMatches?: (pathname: string, segments: string[]) => boolean;
  };
};

type Place = {
  preferredSide: PanelName;
  /** Whether the address is the list's, or that of one of its records. */
  isOpen: boolean;
  wasOpen: boolean;
};

const TwoPanelContext = createContext<Place>({ preferredSide: 'side', isOpen: false, wasOpen: false });

/** The panel that a narrow screen shows: the list on its own page, the record on every deeper one. */
export const usePreferredSide = () => useContext(TwoPanelContext).preferredSide;

/** Whether the list or one of its records has been open before, as when the user comes back from another tab. */
export const useWasOpenBefore = () => useContext(TwoPanelContext).wasOpen;

/** The visible panels, in order. */
export const useTwoPanelLayoutSlots = (): readonly PanelName[] => {
  const preferred = usePreferredSide();
  const isMobile = useIsMobile();
  const { segments } = useDevicePosture();
  return useMemo(() => (!isMobile || segments === 2 ? ['side', 'main'] : [preferred]), [isMobile, segments, preferred]);
};

export function TwoPanelProvider({ config, children }: { config: TwoPanelConfig; children: ReactNode }) {
  const router = useRouter();
  const pathname = usePathname();
  const segments: string[] = useSegments();
  const isMobile = useIsMobile();
  const { index, additionalMatches } = config.sideOnly;
  const preferredSide = pathname === index || additionalMatches?.(pathname, segments) ? 'side' : 'main';

  const previousSide = useRef<PanelName>(undefined);
  useEffect(() => {
    const hasChanged = previousSide.current !== preferredSide;
    previousSide.current = preferredSide;
    if (isMobile && hasChanged && preferredSide === 'side' && pathname !== index) router.push(index as Href);
  }, [isMobile, preferredSide, pathname, index, router]);

  const isOpen = `${pathname}/`.startsWith(`${index}/`);
  const [place, setPlace] = useState<Place>({ preferredSide, isOpen, wasOpen: false });
  let value = place;
  if (place.preferredSide !== preferredSide || place.isOpen !== isOpen) {
    value = { preferredSide, isOpen, wasOpen: place.wasOpen || place.isOpen };
    setPlace(value);
  }
  return <TwoPanelContext.Provider value={value}>{children}</TwoPanelContext.Provider>;
}
