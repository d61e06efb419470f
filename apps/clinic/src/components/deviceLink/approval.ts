import { refusalCode } from '#/library/api/refusalCode';
import { sleep } from '#/library/deviceLink/sleep';
import type { GenderedText } from '#/library/user/gendered';
import { APPROVER_ERROR_COPY } from './linkPanelCopy';

export const APPROVAL_REASON = 'للموافقة على تسجيل الدخول على جهاز آخر';
const TOLERATED_FAILURES = 5;
const PAUSE_AFTER_FAILURE_MS = 1_500;

const messages: Readonly<Record<string, GenderedText>> = {
  FORBIDDEN: 'يتطلّب هذا الإجراء إكمال التحقق بخطوتين أولًا.',
  PRECONDITION_REQUIRED: 'يتطلّب هذا الإجراء تأكيد هويتك من جديد.',
  TIMEOUT: APPROVER_ERROR_COPY.expiredScan,
  UNPROCESSABLE_CONTENT: 'الرقم الذي اخترته لا يطابق الرقم على الهاتف، لذا أُلغي الطلب.',
  PRECONDITION_FAILED: 'لا يوجد في حسابك بريد إلكتروني أو رقم هاتف مؤكَّد لتسجيل الدخول به.',
  NOT_FOUND: APPROVER_ERROR_COPY.invalidCode,
  CONFLICT: 'هذا الرمز استُخدم بالفعل.',
  TOO_MANY_REQUESTS: APPROVER_ERROR_COPY.rateLimited,
};

export const approverErrorMessage = (error: unknown): GenderedText =>
  messages[refusalCode(error) ?? ''] ?? APPROVER_ERROR_COPY.generic;

/** Why signing in on the other device failed, though it was approved. */
export const endStateMessage = (failureReason?: string | null) =>
  failureReason === 'capture_ip_mismatch'
    ? 'لم يكتمل تسجيل الدخول برمز QR على الجهاز الآخر. يمكنه تسجيل الدخول برمز التحقق الذي أُرسل عبر واتساب.'
    : 'لم يكتمل تسجيل الدخول على الجهاز الآخر.';

type Confirmation = {
  hasMfa: boolean;
  confirmDeviceOwner: () => Promise<'confirmed' | 'cancelled' | 'unavailable'>;
  requestStepUp: () => Promise<boolean>;
};

/** On a device without a lock of its own, the account's second factor is asked for, if there is one. */
export const confirmApproval = async ({ hasMfa, confirmDeviceOwner, requestStepUp }: Confirmation) => {
  const owner = await confirmDeviceOwner();
  if (owner !== 'unavailable') return owner === 'confirmed';
  return hasMfa ? requestStepUp() : true;
};

type Versioned = { version: number };

/** Polls a request for newer versions until `isOver`; it gives up after several failures in a row. */
export const watchLoop = async <Answer extends Versioned>(
  watch: (sinceVersion: number, signal: AbortSignal) => Promise<Answer>,
  signal: AbortSignal,
  isOver: (answer: Answer) => boolean,
) => {
  let version = 0;
  let failures = 0;
  while (!signal.aborted) {
    let answer: Answer;
    try {
      answer = await watch(version, signal);
    } catch (error) {
      if (signal.aborted) return;
      failures += 1;
      if (failures > TOLERATED_FAILURES) throw error;
      await sleep(PAUSE_AFTER_FAILURE_MS, signal);
      continue;
    }
    failures = 0;
    version = answer.version;
    if (signal.aborted || isOver(answer)) return;
  }
};

/** An invitation by which nobody has signed in is withdrawn when its screen closes. */
export const shouldWithdrawInvite = (state: string) => state === 'pending' || state === 'scanned';

export const END_STATES: readonly string[] = ['rejected', 'cancelled', 'expired', 'failed'];
