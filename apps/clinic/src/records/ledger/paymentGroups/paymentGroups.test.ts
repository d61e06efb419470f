/*
 * Checks the rules around editing a payment: which rights it asks, how its items are counted and
 * named, when its date is locked, and what a save changes in the database. The first tests are
 * pure and need no data. Those after `openTestDatabase` share one database, which `beforeEach`
 * empties and refills, so each starts from the same rows whatever the previous one changed.
 */
import { Constants } from '@quorvelane/domain/enums';
import { lookupSpec, permissionKey } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import { afterAll, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { neededPermissions } from '../../../../../server/src/rights/writeRights';
import type { TransactionListRow } from '../list/TransactionListRow';
import { paymentEditAbilities } from './paymentAbilities';
import { paymentDateLock } from './paymentDateLock';
import { formatPaymentDetailsLabel, formatPaymentItemsCount, memberPayoutLabel } from './paymentGroupTexts';
import { PAYMENT_GONE_ERROR, submitPaymentEdit } from './submitPaymentEdit';

const kinds = Constants.public.Enums.payment_group_kind;

// Pairs each kind of payment with both cases of ownership, so a kind added to the enum is tested
// without a change here.
it.each(kinds.flatMap((kind) => [true, false].map((isOwn) => [kind, isOwn] as const)))(
  'asks the same rights as the server for editing a %s, own: %s',
  (kind, isOwn) => {
    // `me` is also the viewer's member id below, which makes the payment their own; `colleague`
    // makes it someone else's.
    const before = { id: 'a', kind, created_by_member_id: isOwn ? 'me' : 'colleague' } as StoredRow<'payment_groups'>;
    const viewer = { userId: 'user', memberId: 'me', roles: [] };
    const change = { table: 'payment_groups', before, after: { ...before, notes: 'ب' } } as const;
    const needed = neededPermissions(change, { viewer, read: () => undefined, find: () => [] });
    // Turns the client's abilities into the permissions behind them. A permission with a `kind` is
    // made up of several inputs, which are unfolded; an ability without a permission adds nothing.
    const asked = paymentEditAbilities(kind, isOwn).flatMap(({ on, action }) => {
      const permission = lookupSpec(on, action)?.permission;
      return permission && 'kind' in permission ? permission.inputs : (permission ?? []);
    });
    // The order counts too: for a patient's payment of one's own, the right to own transactions
    // must come before the right to those of others.
    expect(asked.map(permissionKey)).toEqual(needed?.flat());
  },
);

it.each([
  [0, '0 بند'],
  [1, 'بند واحد'],
  [2, 'بندان'],
  [3, '3 بنود'],
  [11, '11 بندًا'],
  [100, '100 بند'],
])('counts %i items', (count, phrase) => {
  expect(formatPaymentItemsCount(count)).toBe(phrase);
  expect(formatPaymentDetailsLabel(count)).toBe(`تفصيل الدفعة (${phrase})`);
});

it.each([
  [null, 'دفعة لعضو'],
  ['["owner"]', 'دفعة لعضو'],
  ['["owner","doctor"]', 'دفعة لطبيب'],
])('names a payout to %s', (roles, label) => expect(memberPayoutLabel(roles)).toBe(label));

/**
 * Each call makes a new object, so the two rows in `open` can be told apart by identity.
 */
const row = (patient_archived_at: string | null = null) => ({ patient_archived_at }) as TransactionListRow;
/**
 * A payment that passes every check of the lock. The test below spoils one condition at a time.
 */
const open = {
  kind: 'patient_payment',
  rows: [row(), row()],
  isEditable: true,
  seesEveryRow: true,
  isItemEditable: () => true,
} as const;

it('lets the date of a payment be changed only with all of its rows', () => {
  expect(paymentDateLock(open)).toBeUndefined();
  const [first] = open.rows;
  // The last case leaves the first row editable but not the second, which proves that one editable
  // row isn't enough.
  const locks = [
    { kind: 'credit_conversion' } as const,
    { rows: [row(), row('2026-01-01')] },
    { isEditable: false },
    { seesEveryRow: false },
    { isItemEditable: (item: TransactionListRow) => item === first },
  ].map((closed) => paymentDateLock({ ...open, ...closed }));
  expect(locks).not.toContain(undefined);
});

const { db, insert, powersync } = await openTestDatabase();
afterAll(() => powersync.close());
const MARCH = '2026-03-01T09:00:00.000Z';
const APRIL = '2026-04-01T09:00:00.000Z';
/**
 * Maps each transaction id to its date, so a test can pick out single rows by name.
 */
const datesOf = async () =>
  Object.fromEntries(
    (await db.selectFrom('transactions').select(['id', 'paid_at']).execute()).map((r) => [r.id, r.paid_at]),
  );

beforeEach(async () => {
  await db.deleteFrom('transactions').execute();
  await db.deleteFrom('payment_groups').execute();
  await insert('payment_groups', { id: 'group', notes: 'قديمة' });
  // 120 paid rows stand for a large payment. Beside them, `due` belongs to the same group but is
  // unpaid, and `other` is paid but belongs to no group; a change of date must leave both alone.
  const items = Array.from({ length: 120 }, (_, index) => ({
    id: `item${index}`,
    payment_group_id: 'group',
    paid_at: MARCH,
  }));
  await insert(
    'transactions',
    ...items,
    { id: 'due', payment_group_id: 'group', paid_at: null },
    { id: 'other', paid_at: MARCH },
  );
});

it('changes the date of all paid rows of a large payment, but not of unpaid ones', async () => {
  await submitPaymentEdit(db, { paymentGroupId: 'group', paidAt: APRIL });
  // With `due` and `other` taken out, the set of the remaining dates has a single member only if
  // all 120 rows got the new date.
  const { due, other, ...items } = await datesOf();
  expect([due, other, new Set(Object.values(items))]).toEqual([null, MARCH, new Set([APRIL])]);
});

it('stores a note without its spaces', async () => {
  const noteOf = async () => (await db.selectFrom('payment_groups').select('notes').execute())[0]?.notes;
  await submitPaymentEdit(db, { paymentGroupId: 'group', notes: ' جديدة ' });
  expect(await noteOf()).toBe('جديدة');
  // A note of spaces is trimmed to nothing and stored as null, not as an empty text.
  await submitPaymentEdit(db, { paymentGroupId: 'group', notes: '  ' });
  expect(await noteOf()).toBeNull();
});

it('says so when a payment is gone of which only the date changes', async () => {
  // The group itself stays. Without a note to change it isn't looked up, so finding no rows is
  // what raises the error.
  await db.deleteFrom('transactions').where('payment_group_id', '=', 'group').execute();
  await expect(submitPaymentEdit(db, { paymentGroupId: 'group', paidAt: APRIL })).rejects.toThrow(PAYMENT_GONE_ERROR);
});

it('changes no rows of a payment that is gone', async () => {
  await db.deleteFrom('payment_groups').execute();
  // The note is handled first and its missing group throws before the dates are written, so
  // `item0` keeps its date in March.
  const lost = submitPaymentEdit(db, { paymentGroupId: 'group', notes: 'ب', paidAt: APRIL });
  await expect(lost).rejects.toThrow(PAYMENT_GONE_ERROR);
  expect((await datesOf()).item0).toBe(MARCH);
});
