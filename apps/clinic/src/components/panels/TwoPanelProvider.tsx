import { type Href, usePathname, useRouter, useSegments } from 'expo-router';
import { createContext, type ReactNode, useContext, useEffect, useMemo, useRef, useState } from 'react';
import { useDevicePosture } from '../../library/posture/devicePosture';
import { useIsMobile } from '../viewport';

export type PanelName = 'side' | 'main';
export type TwoPanelConfig = {
  sideOnly: {
    /** The page that shows the list alone, such as "/patients". */
    index: string;
    additionalMatches?: (pathname: string, segments: string[]) => boolean;
  };
};

const TwoPanelContext = createContext<{ preferredSide: PanelName; previousSide?: PanelName }>({
  preferredSide: 'side',
});

/** The panel that a narrow screen shows: the list on its own page, the record on every deeper one. */
export const usePreferredSide = () => useContext(TwoPanelContext).preferredSide;

/** The one before it, if there was any: "main" while the list shows to somebody who comes from a record. */
export const usePreviousSide = () => useContext(TwoPanelContext).previousSide;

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

  const [sides, setSides] = useState<{ preferredSide: PanelName; previousSide?: PanelName }>({ preferredSide });
  let value = sides;
  if (sides.preferredSide !== preferredSide) {
    value = { preferredSide, previousSide: sides.preferredSide };
    setSides(value);
  }
  return <TwoPanelContext.Provider value={value}>{children}</TwoPanelContext.Provider>;
}
