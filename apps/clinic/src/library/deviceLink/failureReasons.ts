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

/** The reason in usage events why the device that wanted to be signed in was not. */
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

/** The reason in usage events why a call of the device that helps was refused. */
export const approverFailureReason = (code: string | undefined): DeviceLinkFailureReason =>
  (code !== undefined && Object.hasOwn(byCode, code) && byCode[code]) || 'error';

/** The reason in usage events of the device that helps, when the request ended without a sign-in. */
export const approverEndStateReason = (state: string, failureReason?: string | null): DeviceLinkFailureReason => {
  if (state === 'rejected') return 'declined';
  if (state === 'expired' || state === 'cancelled') return state;
  return state === 'failed' && failureReason === 'capture_ip_mismatch' ? 'capture_failed' : 'error';
};
