import type { FixedLanes } from '#/components/calendar/pageLayout';
import type { CalendarPage } from '#/components/calendar/weekView.types';
import {
  type CalendarItemMeta,
  type CalendarItemSpan,
  isAppointment,
  ownerIdOf,
} from '#/records/appointments/block/calendarItem';
import { isAllDayCalendarItem } from '../items/calendarItemKinds';
import { isClosure } from '../items/calendarLanes';
import type { DoctorOfDay } from './doctorsOfDay';

/** The key of the lane for items without a doctor, so that they take no room from the doctors. */
export const NOBODY = 'nobody';
/** The key of items that lie across all lanes. No lane has it. */
const EVERYBODY = 'everybody';

export type DoctorLanes = FixedLanes<CalendarItemMeta> & {
  /** The doctors by the keys of their lanes. */
  doctors: ReadonlyMap<string, DoctorOfDay>;
  /** Whether the `NOBODY` lane has appointments, not only tasks and events. */
  hasOtherVisits: boolean;
};

const memberIdOf = ({ meta }: CalendarItemSpan, doctors: readonly DoctorOfDay[]) => {
  if (!meta) return undefined;
  if ('assigned_organization_member_id' in meta) return meta.assigned_organization_member_id;
  const userId = ownerIdOf(meta);
  return doctors.find((doctor) => userId && doctor.userId === userId)?.memberId;
};

/** A lane for each doctor of a day; undefined if there is only one. */
export const doctorLanesOf = (
  { spans }: Pick<CalendarPage<CalendarItemMeta>, 'spans'>,
  doctorsOfDay: readonly DoctorOfDay[],
): DoctorLanes | undefined => {
  if (doctorsOfDay.length < 2) return undefined;
  const doctors = new Map(doctorsOfDay.map((doctor) => [doctor.memberId, doctor]));
  const keyOf = (span: CalendarItemSpan) => {
    if (isClosure(span)) return EVERYBODY;
    const memberId = memberIdOf(span, doctorsOfDay);
    return memberId && doctors.has(memberId) ? memberId : NOBODY;
  };
  const others = spans.filter((span) => !isAllDayCalendarItem(span) && keyOf(span) === NOBODY);
  const hasOtherVisits = others.some(({ meta }) => isAppointment(meta ?? {}));
  return { keys: [...doctors.keys(), ...(others.length > 0 ? [NOBODY] : [])], keyOf, doctors, hasOtherVisits };
};
