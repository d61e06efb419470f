import { useIsMobile } from '#/components/viewport';
import { useDevicePosture } from '#/library/posture/devicePosture';

/** Whether the settings open as a modal above the clinic, rather than full-screen. */
export const useSettingsAsModal = () => {
  const isMobile = useIsMobile();
  const { segments } = useDevicePosture();
  return !isMobile && segments < 2;
};
