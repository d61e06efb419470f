import type { Enum } from '@quorvelane/domain/enums';

/** A part of the day that a patient or a doctor prefers. */
export type DayPeriod = Enum<'day_period'>;

/** What is taken into account. What is left out counts as true, except for `prayerTimes`. */
export type SchedulingConsiderations = {
  externalEvents: boolean;
  organizationSchedule: boolean;
  memberSchedule: boolean;
  crossOrgCommitments: boolean;
  patientAppointments: boolean;
  chairOccupancy: boolean;
  prayerTimes: boolean;
};

export type SchedulingConfig = {
  considerations: SchedulingConsiderations;
  patientDayPeriod: DayPeriod | null;
  doctorDayPeriod: DayPeriod | null;
};

export const DEFAULT_CONSIDERATIONS: Readonly<SchedulingConsiderations> = {
  externalEvents: true,
  organizationSchedule: true,
  memberSchedule: true,
  crossOrgCommitments: true,
  patientAppointments: true,
  chairOccupancy: true,
  prayerTimes: false,
};

export const defaultSchedulingConfig = (): SchedulingConfig => ({
  considerations: { ...DEFAULT_CONSIDERATIONS },
  patientDayPeriod: null,
  doctorDayPeriod: null,
});

export const isConsidered = (
  considerations: Partial<SchedulingConsiderations> | undefined,
  source: keyof SchedulingConsiderations,
): boolean => (source === 'prayerTimes' ? considerations?.prayerTimes === true : considerations?.[source] !== false);
