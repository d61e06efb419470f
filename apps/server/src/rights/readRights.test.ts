/*
 * Works out which single permissions let a member read a row, and in which form a treatment
 * reaches them. Rows go through `audienceOf`, which follows foreign keys with `read` and collects
 * the rows of a payment with `find`, and `mayRead` then judges the resulting audience. Both
 * lookups answer from small constant tables, so no store is needed. Lina is the doctor whose work
 * it is, Sami the colleague; the same row is judged from both sides.
 */
import { allPermissions } from '@quorvelane/domain/permissions';
import { describe, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import { expect, it } from 'vitest';
import { audienceOf, hiddenFrom, mayRead } from './readRights.ts';

type Row = Record<string, unknown>;

/**
 * Rows that others lead up to. The keys chain: a lab amount names `crown`, which names `filling`,
 * which is assigned to `lina`, so the amount counts as Lina's work.
 */
const stored: { [T in TableName]?: Record<string, Row> } = {
  treatments: { filling: { assigned_organization_member_id: 'lina' } },
  lab_work_items: { crown: { treatment_id: 'filling' } },
  patient_appointments: { visit: { assigned_organization_member_id: 'lina' } },
  todos: { call: { assigned_organization_member_id: 'lina' } },
  transactions: { payment: { kind: 'paid_by_patient_to_organization', treatment_id: 'filling' } },
};
const read = (table: TableName, id: string) => stored[table]?.[id];
/**
 * Keyed by payment group. Both rows of `transfer` have the same audience, which is joined into
 * one. Those of `visit` differ: `transactions@lina` for the treatment and
 * `non_own_transactions.read` for the credit, and either is enough.
 */
const rowsOfPayments: Record<string, Row[]> = {
  transfer: [{ kind: 'transferred_out_of_wallet' }, { kind: 'transferred_into_wallet' }],
  visit: [{ treatment_id: 'filling' }, { kind: 'paid_by_patient_as_credit' }],
};
/**
 * An unknown group has no rows, hence an empty audience that nobody may read.
 */
const find = (_: TableName, { payment_group_id = '' }: Record<string, string>) =>
  rowsOfPayments[payment_group_id] ?? [];

const permissions = allPermissions.map(({ on, action }) => `${on}.${action}`);

/** Each right that alone is enough to read the row. */
const sufficientFor = (memberId: string, table: TableName, row: Row) =>
  permissions.filter((held) =>
    mayRead(audienceOf(table, row, read, find), { memberId, may: (asked) => asked === held }),
  );

/**
 * Of each pair, the first list is for the member whose work it is, the second for everybody else.
 */
const [treatments, othersTreatments] = [['own_treatments.read'], ['non_own_treatments.read_basic']];
const [appointments, othersAppointments] = [['own_appointments.read'], ['non_own_appointments.read_basic']];
const [tasks, othersTasks] = [['own_tasks.read'], ['non_own_tasks.read']];
const [payments, othersPayments] = [['own_transactions.read'], ['non_own_transactions.read']];
const [expenses, othersExpenses] = [['own_org_expenses.read'], ['non_own_org_expenses.read']];
const expense = { kind: 'paid_by_organization_as_expense', created_by_member_id: 'lina' };
const payout = { kind: 'paid_by_organization_to_organization_member', payee_organization_association_id: 'sami' };
const capital = { kind: 'added_to_organization_capital', created_by_member_id: 'lina' };

// The last two columns list what suffices for Lina and for Sami. An empty list can also mean that
// one right isn't enough: the price of a treatment in another currency needs `read_basic` and one
// of the rights to others' prices, so no single permission gives it to Sami. A payment for a
// treatment goes by the treatment's doctor, even if Sami entered it.
it.each<[TableName, Row, lina: string[], sami: string[]]>([
  ['patient_profiles', {}, ['patients.view'], ['patients.view']],
  ['treatments', { assigned_organization_member_id: 'lina' }, treatments, othersTreatments],
  ['treatments', { assigned_organization_member_id: null }, othersTreatments, othersTreatments],
  ['treatment_other_currency_amounts', { treatment_id: 'filling' }, treatments, []],
  ['payment_groups', { id: 'transfer' }, ['wallet_transfers.read'], ['wallet_transfers.read']],
  ['payment_groups', { id: 'visit' }, [...payments, ...othersPayments], othersPayments],
  ['payment_groups', { id: 'without rows' }, [], []],
  ['treatment_notes', { treatment_id: 'filling' }, treatments, othersTreatments],
  ['lab_work_item_other_currency_amounts', { lab_work_item_id: 'crown' }, treatments, othersTreatments],
  ['patient_appointment_status_events', { patient_appointment_id: 'visit' }, appointments, othersAppointments],
  ['todo_reminders', { todo_id: 'call' }, tasks, othersTasks],
  ['transactions', { treatment_id: 'filling', created_by_member_id: 'sami' }, payments, othersPayments],
  ['transaction_other_currency_amounts', { transaction_id: 'payment' }, payments, othersPayments],
  ['transactions', { kind: 'paid_by_patient_as_credit', created_by_member_id: 'lina' }, othersPayments, othersPayments],
  ['transactions', payout, othersPayments, payments],
  // Sami was paid for a treatment that is Lina's now.
  [
    'transactions',
    { ...payout, treatment_id: 'filling' },
    [...payments, ...othersPayments],
    [...payments, ...othersPayments],
  ],
  ['transactions', expense, expenses, othersExpenses],
  // Whoever didn't see this payment might pay the lab again.
  [
    'transactions',
    { ...expense, lab_work_item_id: 'crown' },
    [...payments, ...expenses],
    [...othersPayments, ...othersExpenses],
  ],
  ['transactions', capital, ['wallet_balancing.read'], ['wallet_balancing.read']],
  ['transactions', { kind: 'transferred_into_wallet' }, ['wallet_transfers.read'], ['wallet_transfers.read']],
])('a row of %s like %o is for those who hold the right to it', (table, row, lina, sami) => {
  // `toEqual` minds the order, so the expected lists must follow that of `allPermissions`.
  expect(sufficientFor('lina', table, row)).toEqual(lina);
  expect(sufficientFor('sami', table, row)).toEqual(sami);
});

// Without a `memberId`, the viewer is Sami, to whom Lina's treatment is a colleague's.
it.each([
  { name: 'the doctor’s own', memberId: 'lina', held: ['own_treatments.read'], gets: 'whole' },
  { name: 'a colleague’s', held: ['non_own_treatments.read_basic'], gets: 'without the price' },
  {
    name: 'a colleague’s, with the right to its details',
    held: ['non_own_treatments.read_basic', 'non_own_treatments.read_extra'],
    gets: 'whole',
  },
  {
    name: 'a colleague’s, with the right to take money for it',
    held: ['non_own_treatments.read_basic', 'non_own_transactions.add'],
    gets: 'whole',
  },
  { name: 'a colleague’s, without the right to read it', held: ['non_own_treatments.read_extra'], gets: undefined },
])('sends a treatment in one version at most: $name', ({ memberId = 'sami', held, gets }) => {
  // Split into `prices@lina` and `unpriced@lina`, since each is a bucket of its own. With
  // `read_basic` alone, Sami is refused the first and gets the second; a right to prices turns
  // both answers round.
  const audiences = audienceOf('treatments', { assigned_organization_member_id: 'lina' }, read).split('+');
  const received = audiences
    .filter((audience) => mayRead(audience, { memberId, may: (asked) => held.includes(asked) }))
    .map((audience) => (hiddenFrom(audience, 'treatments').includes('amount') ? 'without the price' : 'whole'));
  // Comparing the whole list also catches a device that would get both versions.
  expect(received).toEqual(gets ? [gets] : []);
});

it('lets somebody who holds every permission read every table of a clinic', () => {
  // The rights `user` and `everyone` are no permissions, so `mayRead` would refuse them even to an
  // owner.
  const inClinics = syncedTableNames.filter((table) => !['user', 'everyone'].includes(describe(table).read));
  const owner = { memberId: 'lina', may: (permission: string) => permissions.includes(permission) };
  // The id `visit` matters to payment groups only: without rows behind it, their audience would be
  // empty.
  expect(inClinics.filter((table) => !mayRead(audienceOf(table, { id: 'visit' }, read, find), owner))).toEqual([]);
});
