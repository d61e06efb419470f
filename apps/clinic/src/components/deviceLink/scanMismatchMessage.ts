import type { DeviceLinkQrDecodeResult, DeviceLinkQrPayload } from '#/library/deviceLink/qr';
import { forReader, type ReaderGender } from '#/library/user/gendered';
import { LINK_PANEL_COPY } from './linkPanelCopy';

/** Why a scanned code is of no use here; null for one of the expected kind. */
export const scanMismatchMessage = (
  result: DeviceLinkQrDecodeResult,
  expected: DeviceLinkQrPayload['kind'],
  gender: ReaderGender = null,
): string | null => {
  if (!result.ok) {
    return result.reason === 'unsupported'
      ? forReader(LINK_PANEL_COPY.scannedNewerVersion, gender)
      : 'هذا ليس رمز تسجيل دخول لكورفيلان.';
  }
  if (result.payload.kind === expected) return null;
  return expected === 'signed_in_device'
    ? 'هذا الرمز معروض على جهاز يريد تسجيل الدخول. امسحه من جهاز مسجَّل الدخول بالفعل.'
    : forReader(LINK_PANEL_COPY.scannedSignedInCode, gender);
};
