/*
 * Maps the error code of a transfer to a message for people. Codes are accepted as plain strings,
 * and a null, unknown or unlisted one gets the general message.
 */
import { TransferErrorCode } from '../vocabulary';

/**
 * `satisfies` makes the type check fail when a code other than unknown has no message, while the
 * wider declared type allows a lookup by string.
 */
const MESSAGES: Readonly<Record<string, string>> = {
  denied: 'لا تملك صلاحية رفع هذا الملف',
  not_found: 'لم يُعثر على الملف على الخادم',
  network: 'تعذّر الاتصال بالإنترنت',
  storage: 'رفض الخادم استلام الملف',
  stale_plan: 'انتهت صلاحية عملية الرفع، يلزم إعادة المحاولة',
  no_bytes: 'الملف فارغ أو غير متوفّر على هذا الجهاز',
  too_large: 'حجم الملف أكبر من الحد المسموح',
  blocked:
    'إعدادات الخادم لا تسمح بمرور ملف بهذا الحجم. يُرجى التواصل مع من يدير الخادم. الملف محفوظ على هذا الجهاز، وسيُرسَل تلقائيًا بعد تصحيحها.',
  unsupported_type: 'نوع الملف غير مدعوم',
  device_storage_full: 'لا توجد مساحة كافية على هذا الجهاز',
  awaiting_upload: 'بانتظار اكتمال رفع الملف',
} satisfies Record<Exclude<TransferErrorCode, 'unknown'>, string>;

const UNKNOWN = 'تعذّر إكمال العملية';

/** Whether the code says why a transfer failed. */
export const isKnownTransferErrorCode = (code: string | null | undefined): code is TransferErrorCode =>
  code != null && code !== TransferErrorCode.Unknown && Object.hasOwn(MESSAGES, code);

/**
 * Never returns an empty text, so callers need no fallback of their own.
 */
export const transferErrorMessage = (code: string | null | undefined): string =>
  (isKnownTransferErrorCode(code) && MESSAGES[code]) || UNKNOWN;
