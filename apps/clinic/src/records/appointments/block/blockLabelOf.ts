import { rangeTextOf } from '#/components/calendar/clockTexts';
import { getAppointmentStatusLabel } from '../appointmentStatus';
import { blockTextsOf } from './blockTexts';
import { type CalendarItemMeta, type CalendarItemSpan, isAppointment, isCancelled } from './calendarItem';
import { toldStatusOf } from './toldStatusOf';

const statesOf = (meta: CalendarItemMeta, now: Date) => {
  if (meta.type === 'task') return [meta.completed_at && 'مكتملة'];
  if (!isAppointment(meta)) return [];
  const told = toldStatusOf(meta, now);
  return [
    isCancelled(meta) ? getAppointmentStatusLabel('cancelled') : told && getAppointmentStatusLabel(told.status),
    meta.patient_profile?.archived_at && 'مؤرشف',
  ];
};

/** What readers of the screen say of a block: who or what, when, and what became of it. */
export const blockLabelOf = (span: CalendarItemSpan, formatter: Intl.DateTimeFormat, now = new Date()) => {
  const { meta = {} } = span;
  const { name, detail } = blockTextsOf(meta);
  return [name, detail, rangeTextOf(span, formatter), ...statesOf(meta, now)].filter(Boolean).join('، ');
};
