import { isDesktopMac, isMobileOs } from '#/library/environment/deviceFacts';
import { useIsMobile, useIsTouch } from '../viewport';

/** Whether this device can call; on others, numbers are copied. A Mac calls through its owner's iPhone. */
export const useCanMakePhoneCalls = () => {
  const isMobile = useIsMobile();
  const isTouch = useIsTouch();
  return isMobile || isTouch || isMobileOs || isDesktopMac;
};
