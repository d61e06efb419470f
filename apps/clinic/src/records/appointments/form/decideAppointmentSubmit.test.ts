/*
 * Checks decideAppointmentSubmit with one table for new appointments and one for edits. The check
 * passed in grants just the rights listed in a row and names the missing one when it refuses. A
 * denied case therefore also shows which right was asked for, not merely that saving failed.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import { expect, it } from 'vitest';
import { decideAppointmentSubmit } from './decideAppointmentSubmit';

const ME = 'me';
const reasons = (of: string) => [{ type: 'permission', of }] as never;
/** A check for somebody with these rights. Its refusals name the missing one. */
const checkWith =
  (...rights: string[]) =>
  ({ on, action }: Ability) => {
    // Whatever isn't own_appointments counts as others: adding to non_own_appointments becomes
    // "others add".
    const right = `${on === 'own_appointments' ? 'own' : 'others'} ${action}`;
    return { ok: rights.includes(right), reasons: reasons(right) };
  };
const allowed = (assignedMemberId: string | null) => ({ kind: 'allowed', assignedMemberId });
const denied = (missing: string) => ({ kind: 'denied', reasons: reasons(missing) });

// Somebody with only "own add" who picks lina is not refused but gets the appointment themselves.
// The right to book for others doesn't include oneself: the viewer as doctor needs "own add" too.
// An empty string counts as no doctor and comes back as null.
it.each([
  { rights: ['others add'], viewer: ME, doctor: 'lina', decision: allowed('lina') },
  { rights: ['others add'], viewer: ME, doctor: '', decision: allowed(null) },
  { rights: ['others add'], viewer: null, doctor: null, decision: allowed(null) },
  { rights: ['others add', 'own add'], viewer: ME, doctor: ME, decision: allowed(ME) },
  { rights: ['others add'], viewer: ME, doctor: ME, decision: denied('own add') },
  { rights: ['own add'], viewer: null, doctor: 'lina', decision: denied('others add') },
  { rights: ['own add'], viewer: ME, doctor: 'lina', decision: allowed(ME) },
  { rights: ['own add'], viewer: ME, doctor: null, decision: allowed(ME) },
  { rights: [], viewer: ME, doctor: 'lina', decision: denied('own add') },
])('books for $doctor with the rights $rights: $decision.kind', ({ rights, viewer, doctor, decision }) => {
  const check = checkWith(...rights);
  expect(
    decideAppointmentSubmit({
      isNew: true,
      assignedMemberId: doctor,
      storedAssignedMemberId: null,
      viewerMemberId: viewer,
      check,
    }),
  ).toEqual(decision);
});

// An edit is checked for the doctor before and then for the one after, so without rights the
// refusal names "own edit", the first of the two. Unlike a new appointment, an edit is never
// redirected to the viewer. Removing the doctor is covered by "others edit".
it.each([
  { rights: ['own edit', 'others edit'], before: ME, after: 'lina', decision: allowed('lina') },
  { rights: ['own edit'], before: ME, after: ME, decision: allowed(ME) },
  { rights: ['own edit'], before: ME, after: 'lina', decision: denied('others edit') },
  { rights: ['own edit'], before: 'lina', after: ME, decision: denied('others edit') },
  { rights: ['others edit'], before: 'lina', after: ME, decision: denied('own edit') },
  { rights: [], before: ME, after: 'lina', decision: denied('own edit') },
  { rights: ['others edit'], before: 'lina', after: '', decision: allowed(null) },
])(
  'moves an appointment from $before to $after with $rights: $decision.kind',
  ({ rights, before, after, decision }) => {
    const check = checkWith(...rights);
    expect(
      decideAppointmentSubmit({
        isNew: false,
        assignedMemberId: after,
        storedAssignedMemberId: before,
        viewerMemberId: ME,
        check,
      }),
    ).toEqual(decision);
  },
);
