import { absoluteMinute, MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import { type CalendarItemSpan, isAppointment, isCancelled } from '#/records/appointments/block/calendarItem';

/** After midnight; the end no longer belongs to it. */
export type Minutes = readonly [start: number, end: number];

export type MemberAtWork = {
  memberId: string;
  userId: string | null;
  name: string;
  /** The first name alone, if no other doctor has the same. */
  shortName: string;
  /** When they see patients on that weekday; never, if they are no doctor or have left. */
  works: readonly Minutes[];
};

export type DoctorOfDay = MemberAtWork & {
  /** By appointments, by absences, and while the clinic is closed; in no order. */
  busy: readonly Minutes[];
};

type Options = {
  /** Of a page with all its days. */
  spans: readonly CalendarItemSpan[];
  /** The column of the day. */
  day: number;
  /** In the order in which the doctors are to stand. */
  members: readonly MemberAtWork[];
  /** To whom the calendar is narrowed, as its filter has it: null for everybody. */
  chosenIds: readonly (string | null)[] | null;
};

/** The part of an item that lies on a day. */
const minutesOn = (day: number, { start, end }: CalendarItemSpan): readonly Minutes[] => {
  const midnight = day * MINUTES_OF_DAY;
  const from = Math.max(0, absoluteMinute(start) - midnight);
  const to = Math.min(MINUTES_OF_DAY, absoluteMinute(end) - midnight);
  return to > from ? [[from, to]] : [];
};

/** Who works on a day or has an appointment then, and when they are taken. */
export const doctorsOfDay = ({ spans, day, members, chosenIds }: Options): DoctorOfDay[] => {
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
    .map((member) => ({ ...member, busy: [...(busy.get(member.memberId) ?? []), ...closed] }));
};

/** Whether a doctor could see somebody from one minute of the day to another. */
export const isFreeAt = ({ works, busy }: Pick<DoctorOfDay, 'works' | 'busy'>, from: number, to: number) =>
  works.some(([start, end]) => start <= from && to <= end) && busy.every(([start, end]) => end <= from || start >= to);
