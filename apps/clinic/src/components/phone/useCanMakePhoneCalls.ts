import { isDesktopMac, isMobileOs } from '#/library/environment/deviceFacts';
import { useIsMobile, useIsTouch } from '../viewport';

/** Whether a call can be placed from here; elsewhere numbers are copied. A Mac calls through the phone beside it. */
export const useCanMakePhoneCalls = () => {
  const isMobile = useIsMobile();
  const isTouch = useIsTouch();
  return isMobile || isTouch || isMobileOs || isDesktopMac;
};
