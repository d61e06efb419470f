/*
 * Offers the switch that allows or forbids offline work in a browser, with the state of updates
 * below it. Switching off takes effect at once, while switching on first opens a warning and
 * changes nothing until it is confirmed. The switch shows the observable and not the last click,
 * so it stays off while the warning is open.
 */
import { useValue } from '@legendapp/state/react';
import Check from 'lucide-react-native/icons/check';
import { View } from 'react-native';
import { useAlert } from '#/components/alert/useConfirm';
import { PreferenceHeading } from '#/components/preferences/PreferenceHeading';
import { SettingsCard } from '#/components/SettingsCard';
import { Switch } from '#/components/Switch';
import { CANCEL } from '#/library/confirmAsync';
import { isOfflineModeAllowed$ } from '#/library/session/offline';
import { useTracking } from '#/library/tracking/useTracking';
import { StateLine, UpdateState, useIsReadyOffline } from './UpdateState';

const TITLE = 'العمل دون اتصال';
const DESCRIPTION = 'متابعة العمل على هذا الجهاز حين تنقطع الشبكة. يعود مفعّلًا كلّما فُتح التطبيق من جديد.';
/**
 * Takes the place of the description once the files are on the device and offline work is allowed.
 */
const READY = <StateLine icon={Check} className="text-success-700" text="جاهز للعمل دون اتصال" />;
const WARNING =
  'قد يتأخر وصول تحديثات التطبيق وإصلاحات المشاكل التقنية بحد أقصى ٢٤ ساعةً بعد إصدارها من جهتنا، وذلك لقيود تقنية يفرضها متصفح الإنترنت الذي تستعمله.';

/** The switch for working offline in this browser. It is on again after each start of the application. */
export function OfflineMode() {
  const isAllowed = useValue(isOfflineModeAllowed$);
  // The hook has to stand before the &&. In the other order it would be skipped whenever the mode
  // is off, and React would see a different number of hooks between renders.
  const isReady = useIsReadyOffline() && isAllowed;
  const alert = useAlert();
  const { trackEvent } = useTracking();

  const allow = () => {
    isOfflineModeAllowed$.set(true);
    trackEvent('settings:enabled_offline_mode');
  };
  // Sends no event, because the cancel button of the warning uses it too. There the mode is
  // already off, and setting false again changes nothing.
  const forbid = () => isOfflineModeAllowed$.set(false);
  const change = (isOn: boolean) => {
    if (isOn) {
      alert('تحذير', WARNING, [
        { text: 'تفعيل', style: 'careful', onPress: allow },
        { text: CANCEL, style: 'cancel', onPress: forbid },
      ]);
      return;
    }
    // Reached only when switching off, so the event below stands for a real change and not for a
    // cancelled warning.
    forbid();
    trackEvent('settings:disabled_offline_mode');
  };

  return (
    <SettingsCard>
      <View className="flex-row items-center gap-3">
        <View className="flex-1">
          <PreferenceHeading title={TITLE} description={isReady ? READY : DESCRIPTION} />
        </View>
        <Switch label={TITLE} isOn={isAllowed} onChange={change} testID="offline-mode-switch" />
      </View>
      <UpdateState />
    </SettingsCard>
  );
}
