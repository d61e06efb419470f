import { useIsMobile } from '#/components/viewport';
import { useDevicePosture } from '#/library/posture/devicePosture';

/** Whether the settings open over the clinic, or take its place. */
export const useSettingsAsModal = () => {
  const isMobile = useIsMobile();
  const { segments } = useDevicePosture();
  return !isMobile && segments < 2;
};
