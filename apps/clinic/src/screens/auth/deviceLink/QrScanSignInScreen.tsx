/*
 * Scans a code with the back camera, then follows the sign-in that it starts. The scanned payload
 * decides what is shown: the scanner while it is null, the progress afterwards. Restarting clears
 * it, which brings the scanner back.
 */
import { Redirect } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { useHasBackCamera } from '#/components/camera/cameraQueries';
import { CodeScanner } from '#/components/deviceLink/CodeScanner';
import { AuthPage } from '#/components/entry/AuthPage';
import { Spinner } from '#/components/Spinner';
import type { DeviceLinkQrPayload } from '#/library/deviceLink/qr';
import { DeviceLinkCaptcha } from './DeviceLinkCaptcha';
import { RequesterStatus } from './RequesterStatus';
import { useRequesterLink } from './useRequesterLink';

/** Signs this phone in by the code that a signed-in computer shows. */
export function QrScanSignInScreen() {
  const hasBackCamera = useHasBackCamera();
  const [payload, setPayload] = useState<DeviceLinkQrPayload | null>(null);
  // Null until a code has been scanned, so the hook has no request to work on before then.
  const { phase, captcha } = useRequesterLink(payload && { kind: 'join_invite', payload });
  // Only a definite `false` leads to the screen that shows a code instead. While the answer is
  // still unknown, the spinner below is shown.
  if (hasBackCamera === false) return <Redirect href="/auth/qr" />;
  return (
    <AuthPage
      title="مسح رمز تسجيل الدخول"
      text="على جهازك المسجَّل الدخول، اذهب إلى الإعدادات ← الأجهزة المرتبطة ← ربط هاتف، ثم امسح الرمز الظاهر عليه."
    >
      {payload ? (
        <View className="min-h-[264px] justify-center">
          <RequesterStatus phase={phase} restartLabel="مسح رمز جديد" onRestart={() => setPayload(null)} />
        </View>
      ) : hasBackCamera ? (
        <CodeScanner
          expected="signed_in_device"
          cameraTitle="اسمح باستخدام الكاميرا"
          testID="device-link-scanner"
          onScanned={setPayload}
        />
      ) : (
        <Spinner size="large" />
      )}
      <DeviceLinkCaptcha tokens={captcha} />
    </AuthPage>
  );
}
