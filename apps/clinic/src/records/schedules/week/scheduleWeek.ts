import { createId } from '#/utils/createId';
import { type PlainTime, Temporal } from '#/utils/plainDates';
import type { WeekdayName } from '../workPeriods';

/** As the week is edited, and as its columns stand. */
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
/** With both of its times. */
export type WholeSegment = { id: string; start: PlainTime; end: PlainTime };

export type DaySchedule = { day: WeekdayName; status: 'open' | 'closed'; segments: ScheduleSegment[] };

/** The seven days in `DAY_ORDER`. */
export type ScheduleFormValues = { days: DaySchedule[] };

/** Whose hours are edited. */
export type ScheduleSubject = ScheduleFormValues & {
  /** The membership; null for the clinic. */
  memberId: string | null;
  /** The member has no hours of their own. */
  followsClinic?: boolean;
  /** In a form: the hours that were changed to these, as a text. What is undone and done again keeps its own. */
  begunWith?: string;
};

/** The clinic comes first. */
export type SchedulesFormValues = { subjects: ScheduleSubject[] };

export const newSegmentId = createId;

/** "09:00:00" */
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

/** A form also holds what was typed and can't be read. */
export const isTime = (value: unknown): value is PlainTime => value instanceof Temporal.PlainTime;

export const isWhole = (segment: ScheduleSegment): segment is WholeSegment =>
  isTime(segment.start) && isTime(segment.end);

/** What the day says of itself once its periods are known. */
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

/** Whether any period is there, also on a day that is closed. */
export const hasAnyHours = (subject: ScheduleFormValues | null | undefined) =>
  subject?.days.some(({ segments }) => segments.length > 0) ?? false;

/** Where the form keeps a subject: "subjects[2]". */
export const subjectPrefix = (index: number) => `subjects[${index}]`;
