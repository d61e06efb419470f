import type { Interval } from '#/records/schedules/interval';
import type { PrayerBlock, PrayerKind } from '#/records/schedules/prayerTimes/prayerBlock';
import type {
  ExternalCommitment,
  MemberWeeklyHours,
  SchedulingBlockedTime,
  WeeklyHours,
} from '#/records/schedules/weeklyHours';
import type { SchedulingConsiderations } from './schedulingConfig';

/** The time under test. All times here are epoch milliseconds. */
export type SlotCandidate = {
  startsAt: number;
  endsAt: number;
  patientId: string | null;
  /** The doctor's membership. */
  doctorId: string | null;
  chairId: string | null;
  /** The appointment that is being edited: it is never in its own way. */
  excludeAppointmentId: string | null;
};

export type SchedulingAppointment = {
  id: string;
  startsAt: number;
  endsAt: number;
  canceledAt: string | null;
  chairId: string | null;
  doctorId: string | null;
  patientId: string | null;
};

export type SchedulingExternalEvent = { id: string; startsAt: number; endsAt: number; busy: boolean };

/** The kinds of conflicts, in the order in which they are reported. */
export const RULE_KINDS = [
  'chair_conflict',
  'doctor_conflict',
  'patient_conflict',
  'doctor_blocked',
  'member_outside_hours',
  'member_committed_elsewhere',
  'org_closure',
  'external_busy',
  'outside_hours',
  'no_free_chair',
  'prayer_time',
  'past_time',
] as const;
export type RuleKind = (typeof RULE_KINDS)[number];

export type RuleSeverity = 'block' | 'warn';
export type RuleSetting = { enabled?: boolean; severity?: RuleSeverity };
export type RuleConfig = Partial<Record<RuleKind, RuleSetting>>;

/**
 * All data that decides whether a time is free. Pure functions use it: `evaluateSlot` returns the conflicts of a time,
 * `computeFreeGaps` the free ones.
 */
export type SchedulingContext = {
  appointments: readonly SchedulingAppointment[];
  blockedTimes: readonly SchedulingBlockedTime[];
  /** The clinic's hours; without any it is always open. */
  workSchedules: readonly WeeklyHours[];
  memberWorkSchedules?: readonly MemberWeeklyHours[];
  externalCommitments?: readonly ExternalCommitment[];
  doctorUserId?: string | null;
  /** Events of the doctor's external calendars. */
  externalEvents: readonly SchedulingExternalEvent[];
  chairs: readonly { archivedAt: string | null }[];
  /** Kept free before and after an appointment on a chair. */
  bufferMinutes: number;
  timeZone: string;
  now: number;
  considerations?: Partial<SchedulingConsiderations>;
  ruleConfig: RuleConfig;
  prayerBlocks?: (start: number, end: number) => readonly PrayerBlock[];
};

export type SchedulingConflict = {
  kind: RuleKind;
  severity: RuleSeverity;
  message: string;
  resourceId?: string;
  meta?: {
    count?: number;
    appointmentIds?: string[];
    /** When the other appointments are. */
    appointmentTimes?: Interval[];
    blockedTimeIds?: string[];
    eventIds?: string[];
    prayers?: PrayerKind[];
  };
};

/** A time that could be taken. */
export type SlotSuggestion = Interval & { warningCount: number; score?: number };

/** What is suggested: whole starts, times on a date that is set, or dates at a time that is set. */
export type SuggestionMode = 'datetimes' | 'times' | 'dates';
