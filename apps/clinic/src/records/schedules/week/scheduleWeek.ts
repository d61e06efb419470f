import { createId } from '#/utils/createId';
import { type PlainTime, Temporal } from '#/utils/plainDates';
import type { WeekdayName } from '../workPeriods';

/** The days of the week in the order in which they are shown and edited. */
export const DAY_ORDER = ['saturday', 'sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday'] as const;

export const DAY_LABELS: Readonly<Record<WeekdayName, string>> = {
  saturday: 'السبت',
  sunday: 'الأحد',
  monday: 'الاثنين',
  tuesday: 'الثلاثاء',
  wednesday: 'الأربعاء',
  thursday: 'الخميس',
  friday: 'الجمعة',
};

/** One period of work; a time is empty until it was chosen. */
export type ScheduleSegment = { id: string; start?: PlainTime | null; end?: PlainTime | null };
/** A period with both of its times. */
export type WholeSegment = { id: string; start: PlainTime; end: PlainTime };

export type DaySchedule = { day: WeekdayName; status: 'open' | 'closed'; segments: ScheduleSegment[] };

/** The seven days in `DAY_ORDER`. */
export type ScheduleFormValues = { days: DaySchedule[] };

/** The clinic or a member, with the hours that are edited. */
export type ScheduleSubject = ScheduleFormValues & {
  /** The membership; null for the clinic. */
  memberId: string | null;
  /** Whether the member has no hours of their own. */
  followsClinic?: boolean;
  /** In a form: the stored hours from which these were edited, as `textOfSubject` writes them. */
  begunWith?: string;
};

/** The clinic comes first. */
export type SchedulesFormValues = { subjects: ScheduleSubject[] };

export const newSegmentId = createId;

/** As it is stored: "09:00:00". */
export const plainTimeToTimeString = (time: PlainTime) => time.toString({ smallestUnit: 'second' });

export const parsePlainTime = (text: string | null | undefined): PlainTime | null => {
  try {
    return text ? Temporal.PlainTime.from(text) : null;
  } catch {
    return null;
  }
};

/** A period of this length, from one time of the clock on. */
export const newSegment = (start: PlainTime, length: { hours: number }): WholeSegment => ({
  id: newSegmentId(),
  start,
  end: start.add(length),
});

export const OPENING_TIME = Temporal.PlainTime.from('09:00');
/** From nine to five. */
export const defaultSegment = () => newSegment(OPENING_TIME, { hours: 8 });

/** While the typed text is no valid time, a form's field holds that text. */
export const isTime = (value: unknown): value is PlainTime => value instanceof Temporal.PlainTime;

export const isWhole = (segment: ScheduleSegment): segment is WholeSegment =>
  isTime(segment.start) && isTime(segment.end);

/** A day with these periods, and the status that follows from them. */
export const dayScheduleOf = (day: WeekdayName, segments: ScheduleSegment[]): DaySchedule => ({
  day,
  status: segments.length > 0 ? 'open' : 'closed',
  segments,
});

export const closedWeek = (): DaySchedule[] => DAY_ORDER.map((day) => dayScheduleOf(day, []));

export const defaultScheduleFormValues = (): ScheduleFormValues => ({
  days: DAY_ORDER.map((day) => dayScheduleOf(day, day === 'saturday' ? [defaultSegment()] : [])),
});

/** Hours that are proposed to a clinic that has none; times as "09:00". */
export type ClinicPreset = {
  workingDays: readonly WeekdayName[];
  shifts: readonly { start: string; end: string }[];
};

export const presetScheduleFormValues = ({ workingDays, shifts }: ClinicPreset): ScheduleFormValues => ({
  days: DAY_ORDER.map((day) => {
    if (!workingDays.includes(day)) return dayScheduleOf(day, []);
    const segments = shifts.map(({ start, end }) => ({
      id: newSegmentId(),
      start: Temporal.PlainTime.from(start),
      end: Temporal.PlainTime.from(end),
    }));
    return { day, status: 'open', segments };
  }),
});

/** Whether there is any period, even on a day that is closed. */
export const hasAnyHours = (subject: ScheduleFormValues | null | undefined) =>
  subject?.days.some(({ segments }) => segments.length > 0) ?? false;

/** The form's path to a subject: "subjects[2]". */
export const subjectPrefix = (index: number) => `subjects[${index}]`;
