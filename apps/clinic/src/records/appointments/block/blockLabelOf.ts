import { rangeTextOf } from '#/components/calendar/clockTexts';
import { getAppointmentStatusLabel } from '../appointmentStatus';
import { blockTextsOf } from './blockTexts';
import { type CalendarItemMeta, type CalendarItemSpan, isAppointment, isCancelled, ownerIdOf } from './calendarItem';
import { placedVisitStateOf, VISIT_STATE_LABELS } from './visitState';

const statesOf = (meta: CalendarItemMeta, now: Date, areArrivalsNoted: boolean) => {
  if (meta.type === 'task') return [meta.completed_at && 'مكتملة'];
  if (!isAppointment(meta)) return [];
  const state = placedVisitStateOf(meta, now, areArrivalsNoted);
  return [
    isCancelled(meta) ? getAppointmentStatusLabel('cancelled') : state && VISIT_STATE_LABELS[state],
    meta.patient_profile?.archived_at && 'مؤرشف',
  ];
};

type LabelContext = {
  /** The day of the block's column, in words. */
  day: string;
  clockFormatter: Intl.DateTimeFormat;
  now: Date;
  areArrivalsNoted: boolean;
  /** The names of the users whose faces the blocks show, by user id. */
  faces: ReadonlyMap<string, string> | null;
};

/** A block's label for screen readers: who or what, when, its owner where the blocks show owners, and its state. */
export const blockLabelOf = (
  span: CalendarItemSpan,
  { day, clockFormatter, now, areArrivalsNoted, faces }: LabelContext,
) => {
  const { meta = {} } = span;
  const { name, detail } = blockTextsOf(meta);
  return [
    name,
    isAppointment(meta) && meta.patient_profile?.number,
    detail,
    day,
    rangeTextOf(span, clockFormatter),
    faces?.get(ownerIdOf(meta) ?? ''),
    ...statesOf(meta, now, areArrivalsNoted),
  ]
    .filter(Boolean)
    .join('، ');
};
