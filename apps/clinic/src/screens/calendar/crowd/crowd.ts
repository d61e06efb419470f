import { AUTO_COLUMN_COUNTS } from '#/components/calendar/zoom/columnChoices';
import type { AppointmentFilters } from '../filters/calendarFilters';

/** How full the days of a clinic usually are. */
export type Crowd = {
  /** Visits side by side, when a day is at its busiest. */
  atOnce: number;
  /** The number of doctors who have visits on one day. */
  doctors: number;
};

type Visit = { starts_at: string | null; ends_at: string | null; assigned_organization_member_id: string | null };

/** The fewest days with visits from which the usual crowd can be told. */
const FEWEST_DAYS = 3;

/** The largest number of overlapping visits. One that begins as another ends doesn't overlap it. */
const mostAtOnce = (visits: readonly Visit[]) => {
  const turns = visits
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

/** The median, so that one unusual day doesn't count. */
const usual = (counts: readonly number[]) =>
  Math.max(1, [...counts].sort((one, other) => one - other)[Math.floor(counts.length / 2)] ?? 1);

/** The usual crowd of a clinic; null if too few days have visits. */
export const crowdOf = (visits: readonly Visit[]): Crowd | null => {
  const byDay = new Map<string, Visit[]>();
  for (const visit of visits) {
    const day = new Date(visit.starts_at ?? '').toDateString();
    const others = byDay.get(day);
    if (others) others.push(visit);
    else byDay.set(day, [visit]);
  }
  const days = [...byDay.values()];
  if (days.length < FEWEST_DAYS) return null;
  return {
    atOnce: usual(days.map(mostAtOnce)),
    doctors: usual(days.map((ofDay) => new Set(ofDay.map((visit) => visit.assigned_organization_member_id)).size)),
  };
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
