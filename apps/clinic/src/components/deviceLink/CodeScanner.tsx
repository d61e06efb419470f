/*
 * Turns camera reads into device-link payloads and passes on those of the kind the caller expects.
 * Each text that is read gets decoded and then judged by scanMismatchMessage, whose answer becomes
 * the hint below the camera. A null answer clears the hint and lets the payload through to
 * onScanned; otherwise the camera stays up for another try.
 */
import ScanQrCode from 'lucide-react-native/icons/scan-qr-code';
import { useState } from 'react';
import { type DeviceLinkQrDecodeResult, type DeviceLinkQrPayload, decodeDeviceLinkQr } from '#/library/deviceLink/qr';
import { forReader, type ReaderGender } from '#/library/user/gendered';
import { CodeCamera } from '../camera/CodeCamera';
import { RequiresCameraAccess } from '../camera/RequiresCameraAccess';
import { Text } from '../Text';
import { LINK_PANEL_COPY } from './linkPanelCopy';

/** Why a scanned code is of no use here; null for one of the expected kind. */
export const scanMismatchMessage = (
  result: DeviceLinkQrDecodeResult,
  expected: DeviceLinkQrPayload['kind'],
  gender: ReaderGender = null,
): string | null => {
  // A code that can't be decoded has no kind to compare, so this comes first. "unsupported" gets a
  // text of its own; other reasons are reported as not being a sign-in code.
  if (!result.ok) {
    return result.reason === 'unsupported'
      ? forReader(LINK_PANEL_COPY.scannedNewerVersion, gender)
      : 'هذا ليس رمز تسجيل دخول لكورفيلان.';
  }
  if (result.payload.kind === expected) return null;
  // The text depends on what was expected: with "signed_in_device" expected and a "new_device"
  // code read, the user is told to scan it from a device that is already signed in.
  return expected === 'signed_in_device'
    ? 'هذا الرمز معروض على جهاز يريد تسجيل الدخول. امسحه من جهاز مسجَّل الدخول بالفعل.'
    : forReader(LINK_PANEL_COPY.scannedSignedInCode, gender);
};

type Props = {
  expected: DeviceLinkQrPayload['kind'];
  /**
   * When left out, undefined reaches scanMismatchMessage, where the default turns it into null.
   */
  gender?: ReaderGender;
  cameraTitle: string;
  testID: string;
  /**
   * Called for each matching read that arrives, as no flag here stops after the first;
   * DeviceLinkPanel ends the scanning by moving to another step.
   */
  onScanned: (payload: DeviceLinkQrPayload) => void;
};

/** Reads codes until one is of the expected kind, and says what is wrong with the others. */
export function CodeScanner({ expected, gender, cameraTitle, testID, onScanned }: Props) {
  const [hint, setHint] = useState<string | null>(null);
  return (
    <>
      <RequiresCameraAccess
        icon={ScanQrCode}
        undeterminedTitle={cameraTitle}
        undeterminedSubtitle="نحتاج الكاميرا لمسح رمز تسجيل الدخول."
      >
        <CodeCamera
          kind="qr"
          testID={testID}
          onRead={(text) => {
            const result = decodeDeviceLinkQr(text);
            const mismatch = scanMismatchMessage(result, expected, gender);
            // Set on good reads too, so that a hint from an earlier wrong code disappears.
            setHint(mismatch);
            // A null mismatch already implies result.ok, but the compiler needs the check to allow
            // access to the payload.
            if (!mismatch && result.ok) onScanned(result.payload);
          }}
        />
      </RequiresCameraAccess>
      {hint && (
        <Text role="alert" testID="device-link-scan-hint" className="mt-3 text-center text-error-700 text-sm">
          {hint}
        </Text>
      )}
    </>
  );
}
