/*
 * Checks two helpers for lists of money: the row count of a payment group, run as SQL in a test
 * database, and the check for ids, which must be false for null, undefined and an empty list.
 */
import { expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { hasIds, PAYMENT_GROUP_LIST_COLUMNS, paymentGroupRowCountSql } from './ledgerSql';

it('counts all rows of a payment group, even if the list shows only some', async () => {
  const { db, powersync } = await openTestDatabase();
  await db
    .insertInto('payment_groups')
    .values({ id: 'group', kind: 'patient', notes: 'دفعتان معًا' } as never)
    .execute();
  // The group's two payments belong to different patients, so a filter by one patient splits it.
  const payments = [
    { id: 'first', payment_group_id: 'group', patient_profile_id: 'samer' },
    { id: 'second', payment_group_id: 'group', patient_profile_id: 'rana' },
    { id: 'alone', payment_group_id: null, patient_profile_id: 'samer' },
  ];
  await db
    .insertInto('transactions')
    .values(payments as never)
    .execute();
  const listOf = (...patients: string[]) =>
    db
      .selectFrom('transactions')
      .leftJoin('payment_groups', 'payment_groups.id', 'transactions.payment_group_id')
      .select(PAYMENT_GROUP_LIST_COLUMNS)
      .select(['transactions.id', paymentGroupRowCountSql.as('group_row_count')])
      .where('transactions.patient_profile_id', 'in', patients)
      .orderBy('transactions.id')
      .execute();
  // The filter applies to the outer query and not to the counting subquery, so `first` still
  // reports 2 although `second` isn't listed.
  expect(await listOf('samer')).toMatchObject([
    { id: 'alone', group_row_count: null, group_notes: null },
    { id: 'first', group_row_count: 2, group_notes: 'دفعتان معًا' },
  ]);
  // Joining the group must not multiply rows: three payments stay three.
  expect(await listOf('samer', 'rana')).toHaveLength(3);
  await powersync.close();
});

it.each([null, undefined, []])('treats %o as no ids', (ids) => expect(hasIds(ids)).toBe(false));
