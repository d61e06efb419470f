/*
 * Decides what stands in the way of a proposed appointment. A table holds one rule for each kind
 * of conflict; `RULES` lists them in the order of `RULE_KINDS` and puts the check of the
 * considerations in front. `evaluateSlot` runs the enabled rules on the candidate and adds the
 * severity, while callers that want a single kind use `RULES_BY_KIND`. Taken times and opening
 * hours come from `takenTimesOf(context)`. Conflicts with a booking block and the others warn,
 * unless the settings say otherwise.
 */
import type { Interval } from '#/records/schedules/interval';
import { intervalsOverlapping, isWithinOneOf, overlaps, toInterval } from '#/records/schedules/intervals';
import { PRAYER_NAMES, type PrayerBlock } from '#/records/schedules/prayerTimes/prayerBlock';
import { isRuleEnabled, resolvedSeverity } from './ruleConfig';
import { isConsidered, type SchedulingConsiderations } from './schedulingConfig';
import {
  RULE_KINDS,
  type RuleKind,
  type RuleSeverity,
  type SchedulingConflict,
  type SchedulingContext,
  type SlotCandidate,
} from './schedulingContext';
import { type Resource, type Taken, takenTimesOf } from './takenTimes';

/** The prayer times that overlap the range; none if they are not considered. */
export const prayerBlocksFor = (context: SchedulingContext, start: number, end: number): readonly PrayerBlock[] =>
  isConsidered(context.considerations, 'prayerTimes')
    ? takenTimesOf(context)
        .prayers({ start, end })
        .filter((block) => overlaps(toInterval(block), { start, end }))
    : [];

type Finding = Pick<SchedulingConflict, 'message' | 'resourceId' | 'meta'>;
type Rule = {
  severity: RuleSeverity;
  /** The consideration that switches the rule off. */
  source?: keyof SchedulingConsiderations;
  /**
   * Returns undefined when there is nothing to report. `RULES` adds the kind and `evaluateSlot`
   * the severity.
   */
  find: (slot: Interval, candidate: SlotCandidate, context: SchedulingContext) => Finding | undefined;
};

const idsOf = (taken: readonly Taken[]) => taken.map(({ id }) => id);

/** For a chair that is free at the time itself, but lacks the margin before or after it. */
const LITTLE_TIME_BETWEEN = 'لا وقت كافيًا بين هذا الموعد وموعد آخر على الكرسي نفسه.';

/** Finds other appointments of the same patient, doctor or chair at that time. */
const bookingRule = (resource: Resource, message: string, source?: Rule['source']): Rule => ({
  severity: 'block',
  source,
  find: (slot, candidate, context) => {
    // The intervals compared here can be wider than the visits: a chair's include the margin, so a
    // visit until 09:55 can clash with a slot at 10:00.
    const others = intervalsOverlapping(takenTimesOf(context).othersOf(resource, candidate), slot);
    if (others.length === 0) return undefined;
    // Visits that overlap the slot themselves take precedence over those that merely lack the
    // margin: they decide the message and the times given, while count and ids cover both.
    const atThatTime = others.filter(({ visit }) => overlaps(visit, slot));
    const reported = atThatTime.length > 0 ? atThatTime : others;
    return {
      message: atThatTime.length > 0 ? message : LITTLE_TIME_BETWEEN,
      resourceId: candidate[resource] ?? undefined,
      meta: {
        count: others.length,
        appointmentIds: idsOf(others),
        appointmentTimes: reported.map(({ visit }) => visit),
      },
    };
  },
});

/**
 * Serves both the doctor's leave and the closure of the clinic, for which `memberId` is null. The
 * message quotes the first reason found among the overlapping times, or none if they have none.
 */
const findBlocked = (
  slot: Interval,
  context: SchedulingContext,
  memberId: string | null,
  message: string,
): Finding | undefined => {
  const blocked = intervalsOverlapping(takenTimesOf(context).blockedOf(memberId), slot);
  if (blocked.length === 0) return undefined;
  const reason = blocked.find((one) => one.reason)?.reason;
  return {
    message: reason ? `${message} (${reason}).` : `${message}.`,
    resourceId: memberId ?? undefined,
    meta: { blockedTimeIds: idsOf(blocked) },
  };
};

/**
 * The type demands an entry for each `RuleKind`; the order of the reports comes from `RULE_KINDS`,
 * not from here.
 */
const RULE_OF: Readonly<Record<RuleKind, Rule>> = {
  chair_conflict: bookingRule('chairId', 'هذا الكرسي مشغول في هذا الوقت.', 'chairOccupancy'),
  doctor_conflict: bookingRule('doctorId', 'الطبيب لديه موعد آخر في هذا الوقت.'),
  patient_conflict: bookingRule('patientId', 'المريض لديه موعد آخر في هذا الوقت.', 'patientAppointments'),
  doctor_blocked: {
    severity: 'warn',
    find: (slot, { doctorId }, context) =>
      doctorId ? findBlocked(slot, context, doctorId, 'الطبيب غير متاح في هذا الوقت') : undefined,
  },
  member_outside_hours: {
    severity: 'warn',
    source: 'memberSchedule',
    find: (slot, { doctorId }, context) => {
      // No result means that no hours restrict this doctor, so nothing is reported. Otherwise the
      // whole slot must lie within one open interval: hours until 10:15 and again from 10:30 don't
      // hold a slot from 10:00 to 11:00.
      const open = takenTimesOf(context).doctorHours(doctorId)(slot);
      return doctorId && open && !isWithinOneOf(open, slot)
        ? { message: 'هذا الوقت خارج دوام الطبيب.', resourceId: doctorId }
        : undefined;
    },
  },
  member_committed_elsewhere: {
    severity: 'warn',
    source: 'crossOrgCommitments',
    find: (slot, { doctorId }, context) =>
      takenTimesOf(context)
        .elsewhere(slot)
        .some((commitment) => overlaps(commitment, slot))
        ? { message: 'الطبيب لديه ارتباط في وقت آخر خارج العيادة.', resourceId: doctorId ?? undefined }
        : undefined,
  },
  org_closure: {
    severity: 'warn',
    find: (slot, _candidate, context) => findBlocked(slot, context, null, 'العيادة مغلقة في هذا الوقت'),
  },
  external_busy: {
    severity: 'warn',
    source: 'externalEvents',
    find: (slot, { doctorId }, context) => {
      // The events belong to the doctor's calendar, so they don't matter until a doctor is chosen.
      const events = doctorId ? intervalsOverlapping(takenTimesOf(context).externalEvents, slot) : [];
      return events.length > 0
        ? { message: 'الطبيب مشغول حسب تقويمه الخارجي في هذا الوقت.', meta: { eventIds: idsOf(events) } }
        : undefined;
    },
  },
  outside_hours: {
    severity: 'warn',
    source: 'organizationSchedule',
    // A clinic without any schedule counts as having no set hours, not as shut.
    find: (slot, _candidate, context) =>
      context.workSchedules.length > 0 && !isWithinOneOf(takenTimesOf(context).clinicHours(slot), slot)
        ? { message: 'هذا الوقت خارج دوام العيادة.' }
        : undefined,
  },
  no_free_chair: {
    severity: 'warn',
    source: 'chairOccupancy',
    // A chosen chair is left to `chair_conflict`, so this rule passes over such candidates.
    find: (slot, candidate, context) =>
      !candidate.chairId &&
      takenTimesOf(context)
        .withoutFreeChair(candidate)
        .some((full) => overlaps(full, slot))
        ? { message: 'لا يوجد كرسي متاح في هذا الوقت.' }
        : undefined,
  },
  prayer_time: {
    severity: 'warn',
    source: 'prayerTimes',
    find: ({ start, end }, _candidate, context) => {
      const prayers = prayerBlocksFor(context, start, end).map(({ kind }) => kind);
      const [first] = prayers;
      // The message names the first prayer, while `meta` lists each one that overlaps. With none,
      // `first` is undefined and so is the result.
      return first && { message: `هذا الوقت يتعارض مع صلاة ${PRAYER_NAMES[first]}.`, meta: { prayers } };
    },
  },
  past_time: {
    severity: 'warn',
    // A slot that starts exactly now is not in the past.
    find: ({ start }, _candidate, { now }) => (start < now ? { message: 'هذا الوقت في الماضي.' } : undefined),
  },
};

export type SchedulingRule = {
  kind: RuleKind;
  defaultSeverity: RuleSeverity;
  run: (candidate: SlotCandidate, context: SchedulingContext) => Omit<SchedulingConflict, 'severity'> | undefined;
};

export const RULES: readonly SchedulingRule[] = RULE_KINDS.map((kind) => {
  const { severity, source, find } = RULE_OF[kind];
  return {
    kind,
    defaultSeverity: severity,
    // Checks the considerations but not `ruleConfig`, so a direct call also runs a rule that the
    // settings disable; `evaluateSlot` looks at those first.
    run: (candidate, context) => {
      if (source && !isConsidered(context.considerations, source)) return undefined;
      const finding = find(toInterval(candidate), candidate, context);
      return finding && { kind, ...finding };
    },
  };
});

export const RULES_BY_KIND = Object.fromEntries(RULES.map((rule) => [rule.kind, rule])) as Readonly<
  Record<RuleKind, SchedulingRule>
>;

/** All conflicts of the time, at most one of each kind. */
export const evaluateSlot = (candidate: SlotCandidate, context: SchedulingContext): SchedulingConflict[] =>
  RULES.flatMap(({ kind, defaultSeverity, run }) => {
    const finding = isRuleEnabled(context.ruleConfig, kind) ? run(candidate, context) : undefined;
    return finding ? [{ ...finding, severity: resolvedSeverity(context.ruleConfig, kind, defaultSeverity) }] : [];
  });

/**
 * Goes by the resolved severity, so a setting can turn a warning into a block or the reverse.
 */
export const hasBlockingConflict = (conflicts: readonly SchedulingConflict[]): boolean =>
  conflicts.some(({ severity }) => severity === 'block');
