/*
 * Runs typical changes of a clinic's day through `mayWrite` with the default permissions of a
 * role, without a server or store. Each case gives a row before and after the change, from which
 * `can` builds the write; the answers for doctor, assistant and owner are then compared with the
 * table. A change to `ROLE_DEFAULTS` that alters everyday work shows up here.
 */
import { type MemberRole, ROLE_DEFAULTS } from '@quorvelane/domain/permissions';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { describe, expect, it } from 'vitest';
import { mayWrite, type RowWrite, type WriteContext } from './writeRights.ts';

/**
 * Keyed by table and id, as `read` looks them up. Money, lab work and teeth carry only a
 * `treatment_id`, so whose work they are is found through these two rows.
 */
const stored: Record<string, object> = {
  'treatments/own': { assigned_organization_member_id: 'me' },
  'treatments/theirs': { assigned_organization_member_id: 'colleague' },
};
/**
 * The viewer has no roles here, whichever role is tried: a role counts only through the
 * permissions that `can` passes as the third argument.
 */
const context: WriteContext = {
  viewer: { userId: 'user', memberId: 'me', roles: [] },
  read: <T extends TableName>(table: T, id: string) => stored[`${table}/${id}`] as StoredRow<T> | undefined,
  find: () => [],
};
/**
 * Without `before` the row is added, without `after` it is deleted, and with both it is changed.
 */
const can = (role: MemberRole, table: TableName, before: object | undefined, after: object | undefined) =>
  mayWrite({ table, before, after } as unknown as RowWrite, context, (permission) =>
    ROLE_DEFAULTS[role].some(({ on, action }) => permission === `${on}.${action}`),
  );

const mine = { assigned_organization_member_id: 'me' };
const theirs = { assigned_organization_member_id: 'colleague' };
const cancelled = { status: 'cancelled', canceled_at: '2026-03-01T09:00:00.000Z' };

describe('what doctors and assistants may do by default', () => {
  // The kind of a transaction can outweigh whose treatment it is for: both roles may take money
  // for the doctor's own treatment, but neither may enter a payout for it.
  it.each<[string, TableName, object | undefined, object | undefined, doctor: boolean, assistant: boolean]>([
    ['take in a patient', 'patient_profiles', undefined, {}, true, true],
    ['add a phone number', 'patient_phone_numbers', undefined, { patient_profile_id: 'old' }, true, true],
    ['add an X-ray', 'patient_documents', undefined, { patient_profile_id: 'old' }, true, true],
    ['book for themselves', 'patient_appointments', undefined, mine, true, true],
    ['book for a colleague', 'patient_appointments', undefined, theirs, false, true],
    ["cancel a colleague's appointment", 'patient_appointments', theirs, { ...theirs, ...cancelled }, false, true],
    ['delete an own appointment', 'patient_appointments', mine, undefined, true, false],
    ['add an own treatment', 'treatments', undefined, { ...mine, amount: 50, currency: 'USD' }, true, true],
    [
      'change the price of an own treatment',
      'treatments',
      { ...mine, amount: 50 },
      { ...mine, amount: 60 },
      true,
      true,
    ],
    ["change a colleague's treatment", 'treatments', { ...theirs, notes: '' }, { ...theirs, notes: 'a' }, false, true],
    ['delete an own treatment', 'treatments', mine, undefined, true, false],
    [
      'mark the teeth of an own treatment',
      'treatment_tooth_associations',
      undefined,
      { treatment_id: 'own' },
      true,
      true,
    ],
    ['order lab work for an own treatment', 'lab_work_items', undefined, { treatment_id: 'own' }, true, true],
    ['take money for an own treatment', 'transactions', undefined, { treatment_id: 'own' }, true, true],
    ["take money for a colleague's treatment", 'transactions', undefined, { treatment_id: 'theirs' }, false, true],
    [
      'pay themselves',
      'transactions',
      undefined,
      { treatment_id: 'own', kind: 'paid_by_organization_to_organization_member' },
      false,
      false,
    ],
    ['note a task', 'todos', undefined, mine, true, true],
    ['change what a service costs', 'treatment_type_organization_customizations', { amount: 1 }, {}, false, false],
  ])('%s', (_, table, before, after, doctor, assistant) => {
    // Compared as one object, so that a failure names the role whose answer differs.
    expect({ doctor: can('doctor', table, before, after), assistant: can('assistant', table, before, after) }).toEqual({
      doctor,
      assistant,
    });
    // Holds for each case, also for those that doctor and assistant are both refused.
    expect(can('owner', table, before, after)).toBe(true);
  });
});
