/*
 * Checks neededPermissions and mayWrite against a few rows held in memory, as seen by one member,
 * 'me'. The long table of cases goes through needed, which makes a RowWrite of a before and an
 * after and passes it on with the shared context; that context answers the rules' lookups from the
 * stored rows. Payments to oneself go through mayWrite instead, because there the outcome turns on
 * the viewer's roles. The last block feeds nearly empty rows to the rules of the synced tables and
 * compares the names they return with the known permissions.
 */
import { allPermissions } from '@quorvelane/domain/permissions';
import { type StoredRow, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import { describe, expect, it } from 'vitest';
import { mayWrite, neededPermissions, type RowWrite, type WriteContext } from './writeRights.ts';

type Fields = { [column: string]: string | number | null };
/**
 * What the rules find when a written row only points to another one. The cases rely on these
 * links: the documents 'scan' and 'reused' share one file but belong to different treatments, so
 * deleting that file is expected to need the delete right for both 'theirs' and 'mine', while
 * 'letter' has no treatment and adds nothing. The rows carry no id column, so a rule that passes
 * parent.id to isNew passes undefined and the parent counts as an existing row.
 */
const stored: { [table: string]: { [id: string]: Fields } } = {
  treatments: {
    mine: { assigned_organization_member_id: 'me', patient_profile_id: 'patient' },
    theirs: { assigned_organization_member_id: 'colleague' },
    nobodys: { assigned_organization_member_id: null },
  },
  patient_appointments: { theirs: { assigned_organization_member_id: 'colleague' } },
  patient_documents: {
    scan: { file_id: 'scan', treatment_id: 'theirs' },
    reused: { file_id: 'scan', treatment_id: 'mine' },
    letter: { file_id: 'letter', treatment_id: null },
  },
  todos: { mine: { assigned_organization_member_id: 'me' }, new: { assigned_organization_member_id: 'me' } },
  transactions: {
    theirs: { treatment_id: 'theirs', kind: 'paid_by_patient_to_organization' },
    applied: { treatment_id: 'mine', kind: 'patient_credit_applied_to_treatment' },
    payout: { treatment_id: 'mine', kind: 'paid_by_organization_to_organization_member' },
    toMe: { kind: 'paid_by_organization_to_organization_member', payee_organization_association_id: 'me' },
  },
};
/**
 * Whether a row is one's own is judged by two ids: memberId for assigned, created or paid rows,
 * userId for personal ones such as user_profiles. The roles are empty here, and the test of
 * payments to oneself fills them in.
 */
const context: WriteContext = {
  viewer: { userId: 'user', memberId: 'me', roles: [] },
  read: <T extends TableName>(table: T, id: string) => stored[table]?.[id] as StoredRow<T> | undefined,
  // A row matches when each column in where is strictly equal, so a null there doesn't match a row
  // that lacks the column. Matches keep the order of the stored rows, and a table without rows
  // gives an empty list.
  find: (table, where) =>
    Object.values(stored[table] ?? {}).filter((row) =>
      Object.entries(where).every(([column, value]) => row[column] === value),
    ) as never,
  // Looks at the id alone, whatever the table. A phone number of patient 'new' therefore needs
  // patients.add, and one of patient 'old' patients.edit.
  isNew: (_, id) => id === 'new',
};
/**
 * The cast lets a case name only the columns that matter to it. Leaving out before makes an
 * insert, leaving out after a deletion. No columns are passed as unseen, so a change is always a
 * real difference between the two rows.
 */
const needed = (table: TableName, before: Fields | undefined, after: Fields | undefined) =>
  neededPermissions({ table, before, after } as unknown as RowWrite, context);

// The callback grants every permission, so a false can come only from neededPermissions returning
// undefined, which mayWrite turns into a refusal.
it('lets only owners and admins pay themselves', () => {
  const toMe = { kind: 'paid_by_organization_to_organization_member', payee_organization_association_id: 'me' };
  // An insert, a changed amount, a deletion, and an amount in another currency. The last names no
  // payee itself: its rule reads the stored transaction 'toMe' and refuses because of the payee
  // there.
  const writes: RowWrite[] = [
    { table: 'transactions', after: toMe },
    { table: 'transactions', before: { ...toMe, amount: 5 }, after: { ...toMe, amount: 6 } },
    { table: 'transactions', before: toMe },
    { table: 'transaction_other_currency_amounts', after: { transaction_id: 'toMe' } },
  ] as never;
  // Copies the context for each call, so the roles given here don't leak into the other tests. The
  // answers keep the order of the writes.
  const allowedAs = (...roles: string[]) =>
    writes.map((write) => mayWrite(write, { ...context, viewer: { ...context.viewer, roles } }, () => true));
  expect(allowedAs('doctor')).toEqual([false, false, false, false]);
  // One sufficient role is enough; holding a lesser one beside it takes nothing away.
  expect(allowedAs('doctor', 'admin')).toEqual([true, true, true, true]);
  expect(allowedAs('owner')).toEqual([true, true, true, true]);
});

/**
 * Names an own treatment, yet needs the permissions for paying members, since moneyRights returns
 * those before it looks at the treatment. It has no payee, so it isn't taken for a payment to
 * oneself.
 */
const payout = { kind: 'paid_by_organization_to_organization_member', treatment_id: 'mine' };
const deposit = { kind: 'paid_by_patient_as_credit' };
/**
 * The patient is the one of the stored treatment 'mine'; with another one the payment would no
 * longer count as own. Raising the amount from 5 to 6 takes credit and adds
 * non_own_transactions.read, while lowering it from 5 to 4 doesn't.
 */
const applied = { kind: 'patient_credit_applied_to_treatment', treatment_id: 'mine', patient_profile_id: 'patient' };
const expense = { kind: 'paid_by_organization_as_expense' };
const mine = { assigned_organization_member_id: 'me' };
const theirs = { assigned_organization_member_id: 'colleague' };
const cancelled = { status: 'cancelled', canceled_at: '2026-03-01T09:00:00.000Z' };

// Each case holds a name, the table, the row before, the row after and the expected answer. All
// entries of the outer list are needed, but of an inner list any one will do. An empty list means
// that no permission is needed, undefined that none is enough. For the money of a deleted wallet,
// wallet_id is the only change and ends up null, so the permission for either version is paired
// with wallets.delete; the two equal pairs are then merged into one.
it.each<[string, TableName, Fields | undefined, Fields | undefined, ReturnType<typeof needed>]>([
  ['a new patient', 'patient_profiles', undefined, {}, ['patients.add']],
  [
    'archiving a patient',
    'patient_profiles',
    { archived_at: null },
    { archived_at: 'now', updated_at: 'now' },
    ['patients.archive'],
  ],
  [
    'renaming and archiving',
    'patient_profiles',
    { first_name: 'a' },
    { first_name: 'b', archived_at: 'now' },
    ['patients.archive', 'patients.edit'],
  ],
  ['the phone of a new patient', 'patient_phone_numbers', undefined, { patient_profile_id: 'new' }, ['patients.add']],
  ['one more phone', 'patient_phone_numbers', undefined, { patient_profile_id: 'old' }, ['patients.edit']],
  [
    'the label of an import',
    'patient_profile_labels',
    undefined,
    { created_by_system_for_purpose: 'contact_import' },
    [['patient_labels.add', 'patients.add']],
  ],

  [
    'handing an appointment over',
    'patient_appointments',
    mine,
    theirs,
    ['own_appointments.edit', 'non_own_appointments.edit'],
  ],
  [
    'taking an appointment over',
    'patient_appointments',
    theirs,
    mine,
    ['non_own_appointments.edit', 'own_appointments.edit'],
  ],
  ['cancelling', 'patient_appointments', mine, { ...mine, ...cancelled }, ['own_appointments.cancel_or_restore']],
  ['deleting an appointment without a doctor', 'patient_appointments', {}, undefined, ['non_own_appointments.delete']],

  ['a note on a treatment', 'treatments', { ...mine, notes: 'a' }, { ...mine, notes: 'b' }, ['own_treatments.write']],
  [
    'a price alone',
    'treatments',
    { ...theirs, amount: 1 },
    { ...theirs, amount: 2 },
    ['non_own_treatments.edit_financials'],
  ],
  ['a tooth', 'treatment_tooth_associations', undefined, { treatment_id: 'theirs' }, ['non_own_treatments.edit']],
  [
    'a tooth of a new treatment',
    'treatment_tooth_associations',
    undefined,
    { treatment_id: 'new' },
    ['non_own_treatments.add'],
  ],
  ['lab work', 'lab_work_items', undefined, { treatment_id: 'mine' }, ['own_treatments.add', 'own_treatments.write']],
  [
    'a document of a treatment',
    'patient_documents',
    { treatment_id: 'mine' },
    undefined,
    ['patients.edit', 'own_treatments.delete'],
  ],
  [
    "the progress of a document's upload",
    'patient_documents',
    { treatment_id: 'mine', upload_status: 'queued' },
    { treatment_id: 'mine', upload_status: 'succeeded' },
    ['patients.edit', 'own_treatments.add'],
  ],

  ['a payment for an own treatment', 'transactions', undefined, { treatment_id: 'mine' }, ['own_transactions.add']],
  [
    "a payment of an own treatment's patient",
    'transactions',
    undefined,
    { treatment_id: 'mine', patient_profile_id: 'patient' },
    ['own_transactions.add'],
  ],
  [
    "paying another patient's debt by way of an own treatment",
    'transactions',
    undefined,
    { treatment_id: 'mine', patient_profile_id: 'another' },
    ['non_own_transactions.add'],
  ],
  [
    "a payment for nobody's treatment",
    'transactions',
    undefined,
    { treatment_id: 'nobodys' },
    ['non_own_transactions.add'],
  ],
  ['paying a colleague', 'transactions', undefined, payout, ['non_own_transactions.add', 'own_org_expenses.add']],
  [
    'taking back what a colleague was paid',
    'transactions',
    payout,
    undefined,
    ['non_own_transactions.delete', 'own_org_expenses.delete'],
  ],
  [
    'what was handed over to a colleague',
    'transaction_other_currency_amounts',
    { transaction_id: 'payout' },
    undefined,
    [
      ['non_own_transactions.write', 'non_own_transactions.delete'],
      ['own_org_expenses.edit', 'own_org_expenses.delete'],
    ],
  ],
  [
    'taking capital out by way of an own treatment',
    'transactions',
    undefined,
    { kind: 'deducted_from_organization_capital', treatment_id: 'mine' },
    ['wallet_balancing.withdraw'],
  ],
  [
    'making a transfer of a payment for an own treatment',
    'transactions',
    { kind: 'paid_by_patient_to_organization', treatment_id: 'mine' },
    { kind: 'transferred_into_wallet', treatment_id: 'mine' },
    ['own_transactions.write', 'wallet_transfers.add'],
  ],
  [
    'making a payment for an own treatment of capital',
    'transactions',
    { kind: 'added_to_organization_capital', treatment_id: 'mine' },
    { kind: 'paid_by_patient_to_organization', treatment_id: 'mine' },
    ['wallet_balancing.deposit', 'own_transactions.write'],
  ],
  [
    'moving a payment to an own treatment',
    'transactions',
    { treatment_id: 'theirs' },
    { treatment_id: 'mine' },
    ['non_own_transactions.write', 'own_transactions.write'],
  ],
  [
    "a colleague's expense",
    'transactions',
    { ...expense, created_by_member_id: 'colleague' },
    undefined,
    ['non_own_org_expenses.delete'],
  ],
  [
    'the money of a deleted wallet',
    'transactions',
    { ...deposit, wallet_id: 'w' },
    { ...deposit, wallet_id: null },
    [['non_own_transactions.write', 'wallets.delete']],
  ],
  [
    'an entered amount',
    'transaction_other_currency_amounts',
    undefined,
    { transaction_id: 'theirs' },
    ['non_own_transactions.write'],
  ],
  [
    'the entered amount of a deleted payment',
    'transaction_other_currency_amounts',
    { transaction_id: 'theirs' },
    undefined,
    [['non_own_transactions.write', 'non_own_transactions.delete']],
  ],
  [
    'credit by way of an own treatment',
    'transactions',
    undefined,
    { ...deposit, treatment_id: 'mine', patient_profile_id: 'patient' },
    ['non_own_transactions.add'],
  ],
  [
    'credit for an own treatment',
    'transactions',
    undefined,
    { ...applied, amount: 5 },
    ['own_transactions.add', 'non_own_transactions.read'],
  ],
  [
    'more credit for an own treatment',
    'transactions',
    { ...applied, amount: 5 },
    { ...applied, amount: 6 },
    ['own_transactions.write', 'non_own_transactions.read'],
  ],
  [
    'less credit for an own treatment',
    'transactions',
    { ...applied, amount: 5 },
    { ...applied, amount: 4 },
    ['own_transactions.write'],
  ],
  [
    'what an own treatment took of credit in another currency',
    'transaction_other_currency_amounts',
    { transaction_id: 'applied', amount: 5 },
    { transaction_id: 'applied', amount: 1 },
    ['own_transactions.write', 'non_own_transactions.read'],
  ],
  [
    'what an own treatment’s credit is worth in a currency that was not handed over',
    'transaction_other_currency_amounts',
    { transaction_id: 'applied', currency: 'EUR', amount: 5 },
    { transaction_id: 'applied', currency: 'EUR', amount: 1 },
    ['own_transactions.write'],
  ],
  [
    'a colleague’s price in another currency',
    'treatment_other_currency_amounts',
    { treatment_id: 'theirs', amount: 5 },
    { treatment_id: 'theirs', amount: 1 },
    ['non_own_treatments.edit_financials'],
  ],
  [
    'the note of an own payment',
    'payment_groups',
    { kind: 'patient_payment', created_by_member_id: 'me' },
    { kind: 'patient_payment', created_by_member_id: 'me', notes: 'a' },
    [['own_transactions.write', 'non_own_transactions.write']],
  ],
  [
    'the note of an own payout',
    'payment_groups',
    { kind: 'member_payout', created_by_member_id: 'me' },
    undefined,
    ['non_own_transactions.write', 'own_org_expenses.edit'],
  ],

  ['a reminder', 'todo_reminders', undefined, { todo_id: 'mine' }, ['own_tasks.edit']],
  ['a reminder of a new task', 'todo_reminders', undefined, { todo_id: 'new' }, ['own_tasks.add']],
  [
    'sorting tasks',
    'todos',
    { ...theirs, order_key: 'a' },
    { ...theirs, order_key: 'b' },
    [['own_tasks.edit', 'non_own_tasks.edit']],
  ],
  [
    'closing the clinic for a day',
    'member_blocked_times',
    undefined,
    { member_id: null },
    ['non_own_appointments.add'],
  ],
  [
    'archiving a questionnaire',
    'form_templates',
    { type: 'treatment' },
    { type: 'treatment', archived_at: 'now' },
    ['treatment_forms.delete'],
  ],

  ['an own name', 'user_profiles', { user_id: 'user' }, { user_id: 'user', first_name: 'a' }, []],
  ["somebody else's name", 'user_profiles', { user_id: 'other' }, { user_id: 'other', first_name: 'a' }, undefined],
  ['giving an own row away', 'user_preferences', { user_id: 'user' }, { user_id: 'other' }, undefined],
  ["a document's file", 'files', undefined, { organization_id: 'clinic' }, ['patients.edit']],
  [
    "how a file's upload stands",
    'files',
    { id: 'scan', organization_id: 'clinic', upload_status: 'queued' },
    { id: 'scan', organization_id: 'clinic', upload_status: 'failed', num_retries: 2, updated_at: 'now' },
    ['patients.edit'],
  ],
  [
    'the file of two treatments',
    'files',
    { id: 'scan', organization_id: 'clinic' },
    undefined,
    ['patients.edit', 'non_own_treatments.delete', 'own_treatments.delete'],
  ],
  [
    'a file marked as deleted',
    'files',
    { id: 'scan', organization_id: 'clinic', upload_status: 'queued' },
    { id: 'scan', organization_id: 'clinic', upload_status: 'failed', deleted_at: 'now' },
    ['patients.edit', 'non_own_treatments.delete', 'own_treatments.delete'],
  ],
  ['the file of no treatment', 'files', { id: 'letter', organization_id: 'clinic' }, undefined, ['patients.edit']],
  ['an own picture', 'files', undefined, { owner_user_id: 'user', organization_id: null }, []],
  [
    "a clinic's file taken for one's own",
    'files',
    { organization_id: 'clinic' },
    { owner_user_id: 'user', organization_id: null },
    undefined,
  ],
  ['roles', 'user_organization_associations', { roles: '[]' }, { roles: '["owner"]' }, undefined],
  [
    'an entry of the history of a status',
    'patient_appointment_status_events',
    { patient_appointment_id: 'theirs' },
    undefined,
    undefined,
  ],
])('the permissions for %s', (_, table, before, after, expected) => {
  // The order counts too: what the row before needs comes ahead of what the row after needs, which
  // is why handing an appointment over and taking one over expect the same two permissions in
  // reverse.
  expect(needed(table, before, after)).toEqual(expected);
});

describe('every permission that a rule names', () => {
  // Joined with a dot, the form in which the rules write their permissions.
  const known = allPermissions.map(({ on, action }) => `${on}.${action}`);
  it.each(syncedTableNames)('exists: %s', (table) => {
    // A misspelt one would be refused to everybody, the owner too.
    for (const [before, after] of [
      [undefined, {}],
      [{}, { name: 'a' }],
      [{}, undefined],
    ] as const) {
      // Alternatives are flattened so that each name in them is checked as well. A table whose
      // rule is absent or refuses the write gives an empty list, which passes.
      expect(known).toEqual(expect.arrayContaining((needed(table, before, after) ?? []).flat()));
    }
  });
});
