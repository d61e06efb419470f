/*
 * Shows a code for another signed-in device to scan, with numbered steps and a picture guide. The
 * code area moves from a decoy with a reveal button to the real code, and then to the progress of
 * the sign-in. An expired code gives way to a decoy with a reload button. The phase from
 * `useRequesterLink` drives all of this once the user has asked for the code.
 */
import { useLocalSearchParams } from 'expo-router';
import Eye from 'lucide-react-native/icons/eye';
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import { useState } from 'react';
import { View } from 'react-native';
import { BrandedQrCode } from '#/components/BrandedQrCode';
import { HELPER_NAMES, parseHelper } from '#/components/deviceLink/helperCopy';
import { AuthPage } from '#/components/entry/AuthPage';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { ConcealedQrCode } from './ConcealedQrCode';
import { DeviceLinkCaptcha } from './DeviceLinkCaptcha';
import { RequesterStatus } from './RequesterStatus';
import { ScanHowTo } from './ScanHowTo';
import { useRequesterLink } from './useRequesterLink';

/** Signs this device in by a code that a signed-in phone or tablet scans. */
export function QrSignInScreen() {
  const helper = parseHelper(useLocalSearchParams().helper);
  const { numberFormatter } = useLocale();
  // Stays true once set: later reloads go through `restart`, so the user reveals only once per
  // visit.
  const [isRevealed, setIsRevealed] = useState(false);
  // The hook gets null until the reveal, so no code is requested for someone who merely opens the
  // screen.
  const { phase, restart, captcha } = useRequesterLink(isRevealed ? { kind: 'show_code' } : null);
  const { yours, ready } = HELPER_NAMES[helper];
  const steps = [
    `افتح كورفيلان على ${yours} المسجَّل الدخول.`,
    'اذهب إلى الإعدادات ← الأجهزة المرتبطة ← مسح رمز QR.',
    'وجّه الكاميرا نحو هذا الرمز.',
  ];
  // The reveal check comes before any look at `phase`. Expired and visible codes are drawn here,
  // and the remaining phases go to `RequesterStatus`.
  return (
    <AuthPage title="تسجيل الدخول برمز QR">
      <View className="gap-2">
        {steps.map((step, index) => (
          <Text key={step}>{`${numberFormatter.format(index + 1)}. ${step}`}</Text>
        ))}
        <View className="self-start">
          <ScanHowTo initialDevice={helper} />
        </View>
      </View>
      <View className="mt-4 min-h-[264px] justify-center">
        {!isRevealed ? (
          <ConcealedQrCode
            title={ready}
            actionLabel="اعرض الرمز"
            actionIcon={Eye}
            testID="device-link-reveal"
            onAction={() => setIsRevealed(true)}
          />
        ) : phase.phase === 'code_expired' ? (
          <ConcealedQrCode
            title="انتهت صلاحية الرمز"
            actionLabel="إعادة تحميل الرمز"
            actionIcon={RefreshCw}
            testID="device-link-reload"
            onAction={restart}
          />
        ) : phase.phase === 'showing_code' ? (
          <BrandedQrCode value={phase.qrValue} size={232} label="رمز تسجيل الدخول" testID="device-link-qr" />
        ) : (
          <RequesterStatus phase={phase} restartLabel="إنشاء رمز جديد" onRestart={restart} />
        )}
      </View>
      <DeviceLinkCaptcha tokens={captcha} />
    </AuthPage>
  );
}
