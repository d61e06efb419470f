/*
 * Pins down which permission each kind of write needs, for money and for the parts of a treatment.
 * The tables run the classifiers for several operations and compare resource and action, so a
 * change to the mapping shows up as a failed row.
 */
import { expect, it } from 'vitest';
import { classifyTransaction, classifyTreatmentChild, treatmentBucket, type WriteOperation } from './classifyWrites.ts';

const expense = { kind: 'paid_by_organization_as_expense' };
const deposit = { kind: 'added_to_organization_capital' };
const withdrawal = { kind: 'deducted_from_organization_capital' };
const transfer = { kind: 'transferred_into_wallet' };

type Money = Partial<Parameters<typeof classifyTransaction>[0]>;

// The three permissions are for insert, update and delete, in this order. A treatment decides
// before the kind does, so an expense with a `treatmentId` is judged by the doctor. For a
// colleague's expense only the insert is `own`, because the creator is compared with the viewer
// just for updates and deletions.
it.each<[string, Money, [insert: string, update: string, remove: string]]>([
  [
    'for the member’s treatment, whoever recorded it',
    { treatmentId: 't', treatmentAssignedMemberId: 'me', createdByMemberId: 'colleague' },
    ['own_transactions.add', 'own_transactions.write', 'own_transactions.delete'],
  ],
  [
    'for a treatment without a doctor',
    { treatmentId: 't', viewerMemberId: '' },
    ['non_own_transactions.add', 'non_own_transactions.write', 'non_own_transactions.delete'],
  ],
  [
    'spent on a treatment',
    { ...expense, treatmentId: 't', treatmentAssignedMemberId: 'me' },
    ['own_transactions.add', 'own_transactions.write', 'own_transactions.delete'],
  ],
  [
    'that a colleague spent',
    { ...expense, createdByMemberId: 'colleague' },
    ['own_org_expenses.add', 'non_own_org_expenses.edit', 'non_own_org_expenses.delete'],
  ],
  ['put in', deposit, ['wallet_balancing.deposit', 'wallet_balancing.deposit', 'wallet_balancing.delete']],
  ['taken out', withdrawal, ['wallet_balancing.withdraw', 'wallet_balancing.withdraw', 'wallet_balancing.delete']],
  ['moved', transfer, ['wallet_transfers.add', 'wallet_transfers.add', 'wallet_transfers.delete']],
  [
    'that a patient left as credit',
    { kind: 'paid_by_patient_as_credit', createdByMemberId: 'me' },
    ['non_own_transactions.add', 'non_own_transactions.write', 'non_own_transactions.delete'],
  ],
])('money %s', (_, money, expected) => {
  // Each row is spread last, so it overrides these defaults and even the viewer, as the row with
  // an empty `viewerMemberId` does.
  const nothing = { treatmentId: null, treatmentAssignedMemberId: null, kind: null, createdByMemberId: null };
  const needed = (['insert', 'update', 'delete'] as const).map((op) => {
    const { on, action } = classifyTransaction({ op, viewerMemberId: 'me', ...nothing, ...money });
    return `${on}.${action}`;
  });
  expect(needed).toEqual(expected);
});

// The last two columns are the actions for own treatments and for those of others. Inserting or
// deleting a field changes the treatment itself, so it needs the edit action, which is `write` for
// the one and `edit` for the other.
it.each<[WriteOperation, 'entity' | 'field', own: string, others: string]>([
  ['insert', 'entity', 'add', 'add'],
  ['update', 'entity', 'write', 'edit'],
  ['delete', 'entity', 'delete', 'delete'],
  ['insert', 'field', 'write', 'edit'],
  ['delete', 'field', 'write', 'edit'],
])('%s of a treatment’s %s', (op, shape, own, others) => {
  expect(classifyTreatmentChild({ op, shape, bucket: 'own' })).toEqual({ on: 'own_treatments', action: own });
  expect(classifyTreatmentChild({ op, shape, bucket: 'non_own' })).toEqual({
    on: 'non_own_treatments',
    action: others,
  });
});

// Two empty ids are equal, so a plain comparison would answer `own`. The assigned id must
// therefore also be non-empty.
it('counts a treatment without a doctor as nobody’s own', () => {
  expect(treatmentBucket(null, '')).toBe('non_own');
  expect(treatmentBucket('', '')).toBe('non_own');
});
