/*
 * Warns that the device has no space left for the clinic's data, and offers a retry that restarts
 * the application. It appears and disappears with the hook's value and keeps no state itself.
 */
import { AlertStrip } from '#/components/AlertStrip';
import { Button, ButtonText } from '#/components/Button';
import { appState } from '#/device/appState';
import { useIsDeviceFull } from '#/library/data/useIsDeviceFull';

/** Shown while nothing more arrives because the device is full. */
export default function DeviceFullBanner() {
  if (!useIsDeviceFull()) return null;
  return (
    <AlertStrip
      level="warn"
      message="لا توجد مساحة كافية على هذا الجهاز، فتوقّف وصول بيانات العيادة إليه. قد ينقص منها شيء هنا حتى تُحرَّر مساحة وتُعاد المحاولة."
      testID="device-full"
      action={
        <Button size="xs" variant="outline" testID="device-full-retry" onPress={() => void appState.restart()}>
          <ButtonText>إعادة المحاولة</ButtonText>
        </Button>
      }
    />
  );
}
