import { absoluteMinute, MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import { type CalendarItemSpan, isAppointment, isCancelled } from '#/records/appointments/block/calendarItem';

/** A time in minutes after midnight; `end` is exclusive. */
export type Minutes = readonly [start: number, end: number];

export type MemberAtWork = {
  memberId: string;
  userId: string | null;
  name: string;
  /** The first name; the full name if another doctor has the same first name. */
  shortName: string;
  /** The working hours on that weekday; empty if they are no doctor or have left. */
  works: readonly Minutes[];
};

export type DoctorOfDay = MemberAtWork & {
  /** The times of the shown appointments, absences and closures of the clinic, in no order. */
  busy: readonly Minutes[];
  /** Whether a filter may hide others. Nobody is called free then. */
  isFiltered: boolean;
};

type Options = {
  /** All items of the page. */
  spans: readonly CalendarItemSpan[];
  /** The column of the day. */
  day: number;
  /** All members, in the order in which doctors are listed. */
  members: readonly MemberAtWork[];
  /** The doctors of the calendar's filter; null for all. */
  chosenIds: readonly (string | null)[] | null;
} & Pick<DoctorOfDay, 'isFiltered'>;

/** The part of an item that lies on a day; empty if it has none. */
const minutesOn = (day: number, { start, end }: CalendarItemSpan): readonly Minutes[] => {
  const midnight = day * MINUTES_OF_DAY;
  const from = Math.max(0, absoluteMinute(start) - midnight);
  const to = Math.min(MINUTES_OF_DAY, absoluteMinute(end) - midnight);
  return to > from ? [[from, to]] : [];
};

/** The members who work or have an appointment on a day, with the times at which they are busy. */
export const doctorsOfDay = ({ spans, day, members, chosenIds, isFiltered }: Options): DoctorOfDay[] => {
  const seen = new Set<string | null | undefined>();
  const closed: Minutes[] = [];
  const busy = new Map<string, Minutes[]>(members.map(({ memberId }) => [memberId, []]));
  for (const span of spans) {
    const { meta = {} } = span;
    const minutes = minutesOn(day, span);
    if (minutes.length === 0) continue;
    if (isAppointment(meta)) {
      seen.add(meta.assigned_organization_member_id);
      if (!isCancelled(meta)) busy.get(meta.assigned_organization_member_id ?? '')?.push(...minutes);
    } else if (meta.type === 'member-blocked') {
      const { assigned_organization_member_id: memberId } = meta;
      (memberId === null ? closed : busy.get(memberId))?.push(...minutes);
    }
  }
  return members
    .filter(({ memberId, works }) => works.length > 0 || seen.has(memberId))
    .filter(({ memberId }) => !chosenIds || chosenIds.includes(memberId))
    .map((member) => ({ ...member, busy: [...(busy.get(member.memberId) ?? []), ...closed], isFiltered }));
};

/** Whether a doctor works and is free from one minute of the day to another. */
export const isFreeAt = ({ works, busy }: Pick<DoctorOfDay, 'works' | 'busy'>, from: number, to: number) =>
  works.some(([start, end]) => start <= from && to <= end) && busy.every(([start, end]) => end <= from || start >= to);
