export type DeviceLinkFailureReason =
  | 'expired'
  | 'declined'
  | 'cancelled'
  | 'rate_limited'
  | 'capture_failed'
  | 'captcha'
  | 'error'
  | 'wrong_match'
  | 'step_up';

/** What usage events call a failure of the device that wanted to be signed in. */
export const requesterFailureReason = (reason: string, message?: string): DeviceLinkFailureReason | undefined => {
  if (reason === 'rejected') return 'declined';
  if (reason === 'error') return /captcha/i.test(message ?? '') ? 'captcha' : 'error';
  const same = ['expired', 'cancelled', 'rate_limited', 'capture_failed'] as const;
  return same.find((known) => known === reason);
};

const byCode: Readonly<Record<string, DeviceLinkFailureReason>> = {
  TIMEOUT: 'expired',
  NOT_FOUND: 'expired',
  UNPROCESSABLE_CONTENT: 'wrong_match',
  FORBIDDEN: 'step_up',
  PRECONDITION_REQUIRED: 'step_up',
  TOO_MANY_REQUESTS: 'rate_limited',
};

/** ... and a refused call of the device that helps. */
export const approverFailureReason = (code: string | undefined): DeviceLinkFailureReason =>
  (code !== undefined && Object.hasOwn(byCode, code) && byCode[code]) || 'error';

/** ... and a request that ended without a sign-in. */
export const approverEndStateReason = (state: string, failureReason?: string | null): DeviceLinkFailureReason => {
  if (state === 'rejected') return 'declined';
  if (state === 'expired' || state === 'cancelled') return state;
  return state === 'failed' && failureReason === 'capture_ip_mismatch' ? 'capture_failed' : 'error';
};
