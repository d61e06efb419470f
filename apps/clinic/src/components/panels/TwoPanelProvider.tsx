import { type Href, usePathname, useRouter, useSegments } from 'expo-router';
import { createContext, type ReactNode, useContext, useEffect, useMemo, useRef, useState } from 'react';
import { useDevicePosture } from '#/library/posture/devicePosture';
import { useIsMobile } from '../viewport';

export type PanelName = 'side' | 'main';
export type TwoPanelConfig = {
  sideOnly: {
    /** The page that shows the list alone, such as "/patients". */
    index: string;
    additionalMatches?: (pathname: string, segments: string[]) => boolean;
  };
};

type Place = {
  preferredSide: PanelName;
  isOnRecord: boolean;
  cameFromRecord: boolean;
};

const TwoPanelContext = createContext<Place>({ preferredSide: 'side', isOnRecord: false, cameFromRecord: false });

/** The panel that a narrow screen shows: the list on its own page, the record on every deeper one. */
export const usePreferredSide = () => useContext(TwoPanelContext).preferredSide;

/** Whether the page before this one was a record's, as when somebody goes back to the list. */
export const useCameFromRecord = () => useContext(TwoPanelContext).cameFromRecord;

/** The panels that there is room for, in their order. */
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

  const isOnRecord = pathname.startsWith(`${index}/`);
  const [place, setPlace] = useState<Place>({ preferredSide, isOnRecord, cameFromRecord: false });
  let value = place;
  if (place.preferredSide !== preferredSide || place.isOnRecord !== isOnRecord) {
    value = { preferredSide, isOnRecord, cameFromRecord: place.isOnRecord };
    setPlace(value);
  }
  return <TwoPanelContext.Provider value={value}>{children}</TwoPanelContext.Provider>;
}
