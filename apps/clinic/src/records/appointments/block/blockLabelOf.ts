import { rangeTextOf } from '../../../components/calendar/clockTexts';
import { getAppointmentStatusLabel, isStatusBadgeVisible } from '../appointmentStatus';
import { blockTextsOf } from './blockTexts';
import { type CalendarItemMeta, type CalendarItemSpan, isAppointment, isCancelled } from './calendarItem';

const statesOf = (meta: CalendarItemMeta, now: Date) => {
  if (meta.type === 'task') return [meta.completed_at && 'مكتملة'];
  if (!isAppointment(meta)) return [];
  const { starts_at, ends_at, status, patient_profile } = meta;
  const isTold = starts_at && ends_at && isStatusBadgeVisible(status, { starts_at, ends_at }, now);
  return [
    isCancelled(meta) ? getAppointmentStatusLabel('cancelled') : isTold && getAppointmentStatusLabel(status),
    patient_profile?.archived_at && 'مؤرشف',
  ];
};

/** What readers of the screen say of a block: who or what, when, and what became of it. */
export const blockLabelOf = (span: CalendarItemSpan, formatter: Intl.DateTimeFormat, now = new Date()) => {
  const { meta = {} } = span;
  const { name, detail } = blockTextsOf(meta);
  return [name, detail, rangeTextOf(span, formatter), ...statesOf(meta, now)].filter(Boolean).join('، ');
};
