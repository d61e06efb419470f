import { rangeTextOf } from '#/components/calendar/clockTexts';
import { getAppointmentStatusLabel } from '../appointmentStatus';
import { blockTextsOf } from './blockTexts';
import { type CalendarItemMeta, type CalendarItemSpan, isAppointment, isCancelled, ownerIdOf } from './calendarItem';
import { VISIT_STATE_LABELS, visitStateOf } from './visitState';

const statesOf = (meta: CalendarItemMeta, now: Date, areArrivalsNoted: boolean) => {
  if (meta.type === 'task') return [meta.completed_at && 'مكتملة'];
  if (!isAppointment(meta)) return [];
  const state = visitStateOf(meta, now, areArrivalsNoted);
  return [
    isCancelled(meta) ? getAppointmentStatusLabel('cancelled') : state && VISIT_STATE_LABELS[state],
    meta.patient_profile?.archived_at && 'مؤرشف',
  ];
};

type Around = {
  /** Which day the block's column stands for. */
  day: string;
  clockFormatter: Intl.DateTimeFormat;
  now: Date;
  areArrivalsNoted: boolean;
  /** The names behind the faces, by user. */
  faces: ReadonlyMap<string, string> | null;
};

/** What readers of the screen say of a block: who or what, when, whose it is where several are, and what became of it. */
export const blockLabelOf = (span: CalendarItemSpan, { day, clockFormatter, now, areArrivalsNoted, faces }: Around) => {
  const { meta = {} } = span;
  const { name, detail } = blockTextsOf(meta);
  return [
    name,
    detail,
    day,
    rangeTextOf(span, clockFormatter),
    faces?.get(ownerIdOf(meta) ?? ''),
    ...statesOf(meta, now, areArrivalsNoted),
  ]
    .filter(Boolean)
    .join('، ');
};
