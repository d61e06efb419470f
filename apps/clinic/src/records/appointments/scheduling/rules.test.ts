/*
 * Checks which conflicts a proposed appointment raises, by passing small clinics to
 * `evaluateSlot`. `testSchedule` supplies builders for times, bookings and contexts in one time
 * zone, and a case overrides just the parts of the context that it is about. Tables of single
 * conflicts and of days around a clock change come first. Then one context with nearly all
 * conflicts at once serves to check their order, their details and the switch for each source, and
 * the last test covers the settings of the rules.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import { describe, expect, it } from 'vitest';
import { daily, testSchedule } from '#test/testSchedule';
import { resolveRuleConfig } from './ruleConfig';
import { evaluateSlot, hasBlockingConflict, RULES, RULES_BY_KIND } from './rules';
import type { RuleKind, SchedulingContext, SlotCandidate } from './schedulingContext';

const { at, blocked, booked, candidate, context } = testSchedule('Asia/Damascus');

const TEN = '2027-03-06 10:00';
/**
 * The id ties the hours to the default candidate's doctor, so that they count as that doctor's
 * hours and not as the clinic's.
 */
const doctorHours = (...periods: string[]) => daily(...periods).map((hours) => ({ ...hours, memberId: 'doctor' }));
/**
 * Another doctor has the booking, so that it can raise a conflict about the chair but none about
 * the candidate's doctor.
 */
const onChair = (from: string, minutes: number) => booked(from, minutes, { doctorId: 'other', chairId: 'chair' });
const meeting = { id: 'meeting', startsAt: at(TEN), endsAt: at('2027-03-06 11:00'), busy: true };
const friday = { kind: 'jumuah' as const, startsAt: at('2027-03-12 12:00'), endsAt: at('2027-03-12 12:45') };
const asr = { kind: 'asr' as const, startsAt: at('2027-03-12 12:50'), endsAt: at('2027-03-12 13:10') };
/**
 * Two chairs in use and an archived one, which must not count as free.
 */
const chairs = [{ archivedAt: null }, { archivedAt: '2026-01-01' }, { archivedAt: null }];
const unassigned = { doctorId: null };

/**
 * Without a slot of its own, a case is tested at ten on 6 March.
 */
type Case = [name: string, expected: RuleKind[], given: Partial<SchedulingContext>, slot?: SlotCandidate];

// An empty schedule sets no hours, so 03:00 raises nothing, while a schedule that lacks one day
// shuts the clinic on it. Shifts that meet, such as 09:00 to 10:30 and 10:30 to 17:00, count as
// one opening, whereas a break from 10:15 to 10:30 splits it. The minute between 23:59 and
// midnight is no break.
describe('conflicts of an appointment at ten', () => {
  // The expected lists are exact, so a case also fails on a conflict that it doesn't name. A
  // doctor's booking from 09:00 to 10:00 leaves ten o'clock free, whereas a chair left at 09:55 is
  // still refused because of the margin. With two chairs in use, a visit at 10:00 on one and a
  // visit without a chair at 10:50 leave none free from 10:50 on, but visits at 09:00 and 10:00 on
  // the same chair occupy just that one.
  it.each<Case>([
    ['nothing', [], {}],
    ['nothing in a clinic without hours', [], { workSchedules: [] }, candidate('2027-03-06 03:00')],

    [
      'a chair that was left just now',
      ['chair_conflict'],
      { appointments: [onChair('2027-03-06 09:00', 55)] },
      candidate(TEN, 60, { chairId: 'chair' }),
    ],
    [
      'no chair that was left just now, without a margin',
      [],
      { appointments: [onChair('2027-03-06 09:00', 55)], bufferMinutes: 0 },
      candidate(TEN, 60, { chairId: 'chair' }),
    ],
    ['no doctor who was free just now', [], { appointments: [booked('2027-03-06 09:00', 60)] }],
    ['a doctor who is busy', ['doctor_conflict'], { appointments: [booked('2027-03-06 09:30')] }],
    [
      'a patient who is elsewhere in the house',
      ['patient_conflict'],
      { appointments: [booked(TEN, 60, { doctorId: 'other', patientId: 'rana' })] },
      candidate(TEN, 60, { patientId: 'rana' }),
    ],
    ['no appointment that was cancelled', [], { appointments: [booked(TEN, 60, { canceledAt: '2027-03-01' })] }],
    [
      'no appointment that is this one',
      [],
      { appointments: [booked(TEN)] },
      candidate(TEN, 60, { excludeAppointmentId: TEN }),
    ],

    [
      "the doctor's leave",
      ['doctor_blocked'],
      { blockedTimes: [blocked('2027-03-05', 48 * 60, { memberId: 'doctor', isAllDay: true })] },
    ],
    ["no colleague's leave", [], { blockedTimes: [blocked(TEN, 60, { memberId: 'other' })] }],
    ['a closed clinic', ['org_closure'], { blockedTimes: [blocked('2027-03-06', 0, { isAllDay: true })] }],
    ['no clinic that closes later', [], { blockedTimes: [blocked('2027-03-06 11:00', 60)] }],

    ["the doctor's hours", ['member_outside_hours'], { memberWorkSchedules: doctorHours('11:00-17:00') }],
    [
      "the doctor's break",
      ['member_outside_hours'],
      { memberWorkSchedules: doctorHours('09:00-10:15', '10:30-17:00') },
    ],
    ['no change of shifts', [], { memberWorkSchedules: doctorHours('09:00-10:30', '10:30-17:00') }],
    [
      'no hours of another doctor',
      [],
      { memberWorkSchedules: doctorHours('11:00-17:00') },
      candidate(TEN, 60, { doctorId: 'other' }),
    ],
    [
      'work in another clinic',
      ['member_committed_elsewhere'],
      {
        doctorUserId: 'lina',
        externalCommitments: daily('10:30-12:00').map((hours) => ({ ...hours, userId: 'lina' })),
      },
    ],
    ['an event in another calendar', ['external_busy'], { externalEvents: [meeting] }],
    ['no event that leaves time', [], { externalEvents: [{ ...meeting, busy: false }] }],
    ['no event of a doctor who is not chosen', [], { externalEvents: [meeting] }, candidate(TEN, 60, unassigned)],

    ["the clinic's hours", ['outside_hours'], {}, candidate('2027-03-06 16:30')],
    ['a day on which it is shut', ['outside_hours'], { workSchedules: daily('09:00-17:00').slice(1) }],
    [
      'no midnight in a night shift',
      [],
      { workSchedules: daily('00:00-02:00', '18:00-23:59') },
      candidate('2027-03-06 23:30'),
    ],

    [
      'no free chair',
      ['no_free_chair'],
      { chairs, appointments: [onChair(TEN, 60), booked('2027-03-06 10:50', 60, unassigned)] },
    ],
    [
      'no chair that is free between two patients with the margin',
      ['no_free_chair'],
      {
        chairs: [{ archivedAt: null }],
        appointments: [onChair('2027-03-06 09:00', 60), onChair('2027-03-06 11:00', 60)],
      },
    ],
    [
      'no lack of chairs while two follow each other on one of them',
      [],
      { chairs, appointments: [onChair('2027-03-06 09:00', 60), onChair(TEN, 60)] },
    ],
    [
      'no lack of chairs with a third one',
      [],
      { chairs: [...chairs, { archivedAt: null }], appointments: [onChair(TEN, 60), booked(TEN, 60, unassigned)] },
    ],
    [
      'no lack of chairs for who has one',
      [],
      { chairs, appointments: [booked(TEN, 60, unassigned), booked(TEN, 60, unassigned)] },
      candidate(TEN, 60, { chairId: 'chair' }),
    ],

    ['no prayer, unless it counts', [], { prayerBlocks: () => [friday] }, candidate('2027-03-12 12:00')],
    [
      'a prayer',
      ['prayer_time'],
      { prayerBlocks: () => [friday], considerations: { prayerTimes: true } },
      candidate('2027-03-12 12:00'),
    ],
    ['the past', ['past_time'], { now: at(TEN) + 1 }],
    ['no present moment', [], { now: at(TEN) }],
  ])('%s', (_name, expected, given, slot = candidate(TEN)) => {
    expect(evaluateSlot(slot, context(given)).map(({ kind }) => kind)).toEqual(expected);
  });
});

// Clocks change around these days, so a local day can have 23 or 25 hours, and opening hours
// counted as elapsed minutes from midnight could be an hour off.
describe.each([
  ['Africa/Cairo', '2027-04-30', 'the night before has no midnight'],
  ['Africa/Cairo', '2027-10-28', 'the last hour comes twice'],
  ['Asia/Beirut', '2027-03-28', 'the night before has no midnight'],
  ['Asia/Beirut', '2027-10-30', 'the last hour comes twice'],
  ['Asia/Hebron', '2027-03-27', 'there is no half past two'],
])('in %s on %s, when %s', (zone, day, _what) => {
  const there = testSchedule(zone);
  // Noon plus 24 hours falls on the next date even if the clock moves by an hour; the first ten
  // characters are that date.
  const nextDay = there.read(there.at(`${day} 12:00`) + DAY_MS).slice(0, 10);
  const closed = { blockedTimes: [there.blocked(day, 24 * 60, { isAllDay: true })] };
  const nights = { workSchedules: daily('00:00-04:00', '18:00-23:59') };

  // Slots at 09:00 and 16:00 just fit into the clinic's hours, whereas those at 08:30 and 16:30
  // stick out. With the night shifts, the slot at 23:30 needs the evening and the following
  // morning to be joined across midnight.
  it.each<[string, RuleKind[], Partial<SchedulingContext>]>([
    [`${day} 08:30`, ['outside_hours'], {}],
    [`${day} 09:00`, [], {}],
    [`${day} 16:00`, [], {}],
    [`${day} 16:30`, ['outside_hours'], {}],
    [`${day} 16:00`, ['org_closure'], closed],
    [`${nextDay} 09:00`, [], closed],
    [`${day} 01:30`, [], nights],
    [`${day} 23:30`, [], nights],
    [`${day} 17:30`, ['outside_hours'], nights],
  ])('finds at %s the conflicts %j', (from, expected, given) => {
    expect(evaluateSlot(there.candidate(from), there.context(given)).map(({ kind }) => kind)).toEqual(expected);
  });
});

/**
 * A context in which the slot at ten breaks each rule but the one for free chairs: bookings, leave
 * and closure overlap it, clinic and doctor work in the evening, and `now` is in the following
 * night.
 */
const everything = context({
  appointments: [booked(TEN, 60, { chairId: 'chair', patientId: 'rana' }), booked('2027-03-06 10:30', 15)],
  blockedTimes: [
    blocked(TEN, 30, { memberId: 'doctor' }),
    blocked('2027-03-06 10:30', 30, { memberId: 'doctor', reason: 'مؤتمر' }),
    blocked('2027-03-06', 0, { isAllDay: true, reason: 'عطلة' }),
  ],
  workSchedules: daily('20:00-22:00'),
  memberWorkSchedules: doctorHours('20:00-22:00'),
  doctorUserId: 'lina',
  externalCommitments: daily('08:00-12:00').map((hours) => ({ ...hours, userId: 'lina' })),
  externalEvents: [meeting],
  considerations: { prayerTimes: true },
  // An overlap of a millisecond is enough for a conflict. Two blocks show that both are reported
  // while the message names the first.
  prayerBlocks: () => [
    { ...friday, startsAt: at(TEN), endsAt: at(TEN) + 1 },
    { ...asr, startsAt: at(TEN), endsAt: at(TEN) + 2 },
  ],
  now: at('2027-03-07'),
});
/**
 * With a chair chosen, the rule about the lack of free chairs doesn't apply.
 */
const inAllWays = candidate(TEN, 60, { chairId: 'chair', patientId: 'rana' });

it('reports each kind of conflict once, in order, with the ids of what it is about', () => {
  const conflicts = evaluateSlot(inAllWays, everything);
  expect(conflicts.map(({ kind }) => kind)).toEqual(
    RULES.map(({ kind }) => kind).filter((kind) => kind !== 'no_free_chair'),
  );
  // The three kinds of double booking block; the other eight warn.
  expect(conflicts.filter(({ severity }) => severity === 'block')).toHaveLength(3);
  // The chair has one visit, as the booking at 10:30 names no chair, but the doctor has both. The
  // first blocked time has no reason, so the message takes that of the second.
  expect(conflicts).toMatchObject([
    { message: 'هذا الكرسي مشغول في هذا الوقت.', resourceId: 'chair', meta: { count: 1, appointmentIds: [TEN] } },
    { resourceId: 'doctor', meta: { count: 2, appointmentIds: [TEN, '2027-03-06 10:30'] } },
    { resourceId: 'rana' },
    {
      message: 'الطبيب غير متاح في هذا الوقت (مؤتمر).',
      resourceId: 'doctor',
      meta: { blockedTimeIds: [TEN, '2027-03-06 10:30'] },
    },
    { resourceId: 'doctor' },
    { resourceId: 'doctor' },
    { message: 'العيادة مغلقة في هذا الوقت (عطلة).' },
    { meta: { eventIds: ['meeting'] } },
    { message: 'هذا الوقت خارج دوام العيادة.' },
    { message: 'هذا الوقت يتعارض مع صلاة الجمعة.', meta: { prayers: ['jumuah', 'asr'] } },
    { message: 'هذا الوقت في الماضي.' },
  ]);
});

it('gives the times of the other appointments, and calls no chair busy if only the margin is missing', () => {
  const near = onChair('2027-03-06 09:00', 55);
  const during = onChair('2027-03-06 10:30', 30);
  const found = (...appointments: SchedulingContext['appointments']) => {
    // The chair's rule comes first in the order, so the first conflict is the one about the chair.
    const [conflict] = evaluateSlot(candidate(TEN, 60, { chairId: 'chair' }), context({ appointments }));
    return [conflict?.message, conflict?.meta?.appointmentTimes];
  };
  const timeOf = ({ startsAt: start, endsAt: end }: typeof near) => ({ start, end });
  // The visit ends at 09:55, five minutes before the slot: just the margin is missing, and the
  // time given is the visit's own.
  expect(found(near)).toEqual(['لا وقت كافيًا بين هذا الموعد وموعد آخر على الكرسي نفسه.', [timeOf(near)]]);
  // The visit at 10:30 overlaps the slot itself, so the near one is left out of the times.
  expect(found(near, during)).toEqual(['هذا الكرسي مشغول في هذا الوقت.', [timeOf(during)]]);
});

// Each source silences the kinds listed beside it; the others must stay, in the same order.
it.each<[keyof NonNullable<SchedulingContext['considerations']>, RuleKind[]]>([
  ['externalEvents', ['external_busy']],
  ['organizationSchedule', ['outside_hours']],
  ['memberSchedule', ['member_outside_hours']],
  ['crossOrgCommitments', ['member_committed_elsewhere']],
  ['patientAppointments', ['patient_conflict']],
  ['chairOccupancy', ['chair_conflict']],
  ['prayerTimes', ['prayer_time']],
])('reports no conflicts by %s when it is not considered', (source, silenced) => {
  const kinds = (given: SchedulingContext) => evaluateSlot(inAllWays, given).map(({ kind }) => kind);
  const considerations = { ...everything.considerations, [source]: false };
  expect(kinds({ ...everything, considerations })).toEqual(
    kinds(everything).filter((kind) => !silenced.includes(kind)),
  );
});

it('applies the settings of the rules', () => {
  // The slot at 16:30 meets a booking at 17:00 and also runs past closing time, so without
  // settings both kinds appear.
  const conflictsBy = (first: Parameters<typeof resolveRuleConfig>[0], second?: typeof first) =>
    evaluateSlot(
      candidate('2027-03-06 16:30'),
      context({ appointments: [booked('2027-03-06 17:00')], ruleConfig: resolveRuleConfig(first, second) }),
    );
  expect(conflictsBy(undefined)).toMatchObject([{ kind: 'doctor_conflict' }, { kind: 'outside_hours' }]);
  // The second layer sets just the severity, so `enabled: false` from the first one still holds.
  const silent = conflictsBy({ doctor_conflict: { enabled: false } }, { doctor_conflict: { severity: 'warn' } });
  expect(silent).toMatchObject([{ kind: 'outside_hours', severity: 'warn' }]);
  expect(hasBlockingConflict(silent)).toBe(false);
  // Being outside the hours is a warning by default; the setting alone makes it block.
  const strict = conflictsBy({ doctor_conflict: { enabled: false }, outside_hours: { severity: 'block' } });
  expect(hasBlockingConflict(strict)).toBe(true);
  expect(RULES_BY_KIND.outside_hours.defaultSeverity).toBe('warn');
});
