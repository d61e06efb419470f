import { formatISO, startOfDay } from 'date-fns';
import { AUTO_COLUMN_COUNTS } from '#/components/calendar/zoom/columnChoices';
import type { AppointmentFilters } from '../filters/calendarFilters';

/** How full the days of a clinic usually are. */
export type Crowd = {
  /** Items side by side, when a day is at its busiest. */
  atOnce: number;
  /** The number of doctors who have visits on one day. */
  doctors: number;
};

/** `days` has the crowds of today and the next days, by dates like "2026-12-24". */
export type KnownCrowd = Crowd & { days?: Readonly<Record<string, Crowd>> };

type Times = { starts_at: string | null; ends_at: string | null };
type Visit = Times & { assigned_organization_member_id: string | null };

/** The fewest days with visits from which the usual crowd can be told. */
const FEWEST_DAYS = 3;
/** The part of all days that must have room. The rest are unusual. */
const USUAL_PART = 0.8;

/** The largest number of overlapping items. One that begins as another ends doesn't overlap it. */
const mostAtOnce = (items: readonly Times[]) => {
  const turns = items
    .flatMap(({ starts_at, ends_at }) => [
      { at: Date.parse(starts_at ?? ''), step: 1 },
      { at: Date.parse(ends_at ?? ''), step: -1 },
    ])
    .sort((one, other) => one.at - other.at || one.step - other.step);
  let most = 0;
  let now = 0;
  for (const { step } of turns) {
    now += step;
    most = Math.max(most, now);
  }
  return most;
};

/** That of a day which is busier than most. With the median, half of all days would have too little room. */
const usual = (counts: readonly number[]) =>
  Math.max(1, [...counts].sort((one, other) => one - other)[Math.ceil(counts.length * USUAL_PART) - 1] ?? 1);

const groupByDay = <Item extends Times>(items: readonly Item[]) => {
  const days = new Map<number, Item[]>();
  for (const item of items) {
    const day = startOfDay(new Date(item.starts_at ?? '')).getTime();
    const others = days.get(day);
    if (others) others.push(item);
    else days.set(day, [item]);
  }
  return days;
};

type Items = {
  visits: readonly Visit[];
  /** Tasks and absences, which stand beside the visits. */
  others?: readonly Times[];
  /** Today's midnight. */
  today: Date;
};

/** The crowd of a clinic, from the items of its last and next days; null if too few past days have visits. */
export const crowdOf = ({ visits, others = [], today }: Items): KnownCrowd | null => {
  const othersByDay = groupByDay(others);
  const days = [...groupByDay(visits)].map(([day, ofDay]) => ({
    date: new Date(day),
    atOnce: mostAtOnce([...ofDay, ...(othersByDay.get(day) ?? [])]),
    doctors: new Set(ofDay.map((visit) => visit.assigned_organization_member_id)).size,
  }));
  const past = days.filter(({ date }) => date < today);
  if (past.length < FEWEST_DAYS) return null;
  const coming = days.filter(({ date }) => date >= today);
  return {
    atOnce: usual(past.map(({ atOnce }) => atOnce)),
    doctors: usual(past.map(({ doctors }) => doctors)),
    days: Object.fromEntries(coming.map(({ date, ...crowd }) => [formatISO(date, { representation: 'date' }), crowd])),
  };
};

/** The crowd for which the calendar has to have room on a date: the usual one, and at least that of the day itself. */
export const crowdOn = (date: string, { atOnce, doctors, days }: KnownCrowd): Crowd => {
  const ofDay = days?.[date];
  return { atOnce: Math.max(atOnce, ofDay?.atOnce ?? 0), doctors: Math.max(doctors, ofDay?.doctors ?? 0) };
};

type Narrowing = Pick<AppointmentFilters, 'assignedOrganizationMemberIds' | 'assignedChairIds' | 'patientProfileIds'>;

/** The crowd in a filtered calendar: a single doctor, chair or patient has one visit at a time. */
export const narrowCrowd = (
  { atOnce, doctors }: Crowd,
  { assignedOrganizationMemberIds, assignedChairIds, patientProfileIds }: Narrowing,
): Crowd => {
  const atMost = (most: number, ids: readonly unknown[] | null) => Math.min(most, ids?.length || most);
  return {
    atOnce: [assignedOrganizationMemberIds, assignedChairIds, patientProfileIds].reduce(atMost, atOnce),
    doctors: atMost(doctors, assignedOrganizationMemberIds),
  };
};

/** In points: the narrowest day, and the narrowest visit that has room for a name. */
const DAY_WIDTH = 136;
export const VISIT_WIDTH = 64;

/** The largest number of days in which each visit has room for its name. */
export const autoColumnCount = (room: number, { atOnce }: Crowd) =>
  AUTO_COLUMN_COUNTS.findLast((count) => room >= count * Math.max(DAY_WIDTH, atOnce * VISIT_WIDTH)) ?? 1;
