import { useToday } from '#/components/dates/useToday';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useShortDate } from '#/library/locale/useShortDate';
import { dateAtCurrentLocalTimeToPlainDate } from '#/utils/plainDates';

/** The day of a payment, for the closed section that contains its field. */
export function PaymentDateSummary() {
  const shortDate = useShortDate();
  const today = useToday();
  const paidAt = useFormValue<string>('paid_at');
  const day = dateAtCurrentLocalTimeToPlainDate(typeof paidAt === 'string' ? paidAt : null);
  if (!day || day.equals(today)) return 'اليوم';
  return shortDate(paidAt as string);
}
