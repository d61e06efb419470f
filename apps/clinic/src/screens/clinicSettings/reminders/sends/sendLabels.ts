/*
 * Turns the raw status, kind and channel of a message into Arabic labels, and a status also into a
 * colour and an icon. The tables are keyed by plain strings and marked partial, so that a lookup
 * may find nothing and the type checker makes callers provide a fallback. lookOfSend does this for
 * statuses; for kinds and channels the list item falls back to the raw value.
 */
import Check from 'lucide-react-native/icons/check';
import CheckCheck from 'lucide-react-native/icons/check-check';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import Clock from 'lucide-react-native/icons/clock';
import MessageSquareOff from 'lucide-react-native/icons/message-square-off';
import MessageSquareX from 'lucide-react-native/icons/message-square-x';
import type { IconComponent } from '#/components/Icon';
import type { ReminderSend } from './useReminderSends';

/** Complete class names: the style compiler doesn't find composed ones. */
const tones = {
  success: 'text-success-700',
  error: 'text-error-600',
  info: 'text-info-700',
  muted: 'text-typography-500',
} as const;

type SendLook = { label: string; colorClassName: (typeof tones)[keyof typeof tones]; icon: IconComponent };

/**
 * Shared by the messages that were withheld and by unknown statuses: "postponed" appears under its
 * own name, muted and with this icon.
 */
const skipped = (label: string): SendLook => ({ label, colorClassName: tones.muted, icon: MessageSquareOff });

/** Labels for all statuses but "sent", whose label follows from the delivery. */
export const SEND_STATUS_LABELS: Partial<Record<string, SendLook>> = {
  queued: { label: 'قيد الإرسال', colorClassName: tones.info, icon: Clock },
  failed: { label: 'فشلت', colorClassName: tones.error, icon: CircleAlert },
  skipped_no_consent: skipped('لا توجد موافقة'),
  skipped_no_mobile: skipped('لا يوجد رقم محمول'),
  skipped_org_disabled: skipped('التذكيرات معطّلة'),
  skipped_closed: skipped('أُغلق وقت الموعد'),
  skipped_put_back: skipped('ربما أُرسلت قبل استعادة الخادم'),
  skipped_number_limit: skipped('رسائل كثيرة إلى الرقم اليوم'),
  skipped_clinic_limit: skipped('رسائل كثيرة من العيادة اليوم'),
};

/**
 * Used for a sent message without a delivery report, and also when the report has a value missing
 * from the table below.
 */
const SENT: SendLook = { label: 'أُرسلت', colorClassName: tones.success, icon: Check };
/**
 * Consulted only once the status is "sent". "failed" here means sent but not delivered, and is
 * worded differently from a failure to send.
 */
const DELIVERY_LABELS: Partial<Record<string, SendLook>> = {
  delivered: { label: 'تم التسليم', colorClassName: tones.success, icon: CheckCheck },
  failed: { label: 'فشل التسليم', colorClassName: tones.error, icon: MessageSquareX },
};

/** A status that only a newer server knows is shown as it is. */
export const lookOfSend = ({ status, deliveryStatus }: Pick<ReminderSend, 'status' | 'deliveryStatus'>): SendLook =>
  status === 'sent' ? (DELIVERY_LABELS[deliveryStatus ?? ''] ?? SENT) : (SEND_STATUS_LABELS[status] ?? skipped(status));

export const REMINDER_KIND_LABELS: Partial<Record<string, string>> = {
  reminder: 'تذكير بموعد',
  change_notification: 'تغيير موعد',
  cancellation: 'إلغاء موعد',
};

export const CHANNEL_LABELS: Partial<Record<string, string>> = { whatsapp: 'واتساب', sms: 'SMS' };
