import { kindOfMoney } from '../transactionKinds.ts';
import type { Permission } from './registry.ts';

export const WRITE_OPERATIONS = ['insert', 'update', 'delete'] as const;
export type WriteOperation = (typeof WRITE_OPERATIONS)[number];
export type Bucket = 'own' | 'non_own';

export type TransactionWrite = {
  op: WriteOperation;
  treatmentId: string | null;
  treatmentAssignedMemberId: string | null;
  kind: string | null;
  createdByMemberId: string | null;
  /** Empty if the viewer is not a member. */
  viewerMemberId: string;
};

const actions = {
  transactions: { insert: 'add', update: 'write', delete: 'delete' },
  expenses: { insert: 'add', update: 'edit', delete: 'delete' },
  deposit: { insert: 'deposit', update: 'deposit', delete: 'delete' },
  withdraw: { insert: 'withdraw', update: 'withdraw', delete: 'delete' },
  transfer: { insert: 'add', update: 'add', delete: 'delete' },
} as const;

/** Whether a treatment is the viewer's own. One without an assigned doctor is nobody's own. */
export const treatmentBucket = (assignedMemberId: string | null | undefined, viewerMemberId: string): Bucket =>
  assignedMemberId && assignedMemberId === viewerMemberId ? 'own' : 'non_own';

/** The permission that is needed to write a row of `transactions`. */
export const classifyTransaction = (write: TransactionWrite): Permission => {
  const { op, kind, viewerMemberId } = write;
  if (write.treatmentId) {
    const bucket = treatmentBucket(write.treatmentAssignedMemberId, viewerMemberId);
    return { action: actions.transactions[op], on: `${bucket}_transactions` };
  }
  const money = kindOfMoney(kind);
  switch (money?.countsAs) {
    case 'expense': {
      const isOwn = op === 'insert' || write.createdByMemberId === viewerMemberId;
      return { action: actions.expenses[op], on: isOwn ? 'own_org_expenses' : 'non_own_org_expenses' };
    }
    case 'correction':
      return { action: actions[money.sign === 1 ? 'deposit' : 'withdraw'][op], on: 'wallet_balancing' };
    case 'transfer':
      return { action: actions.transfer[op], on: 'wallet_transfers' };
    case 'income':
    case 'deposit':
    case 'payout':
    case undefined:
      return { action: actions.transactions[op], on: 'non_own_transactions' };
  }
};

/** Paying a member needs both of these permissions: for the money of others, and for the clinic's expenses. */
export const memberPayoutPermissions = (op: WriteOperation): readonly Permission[] => [
  { action: actions.transactions[op], on: 'non_own_transactions' },
  { action: actions.expenses[op], on: 'own_org_expenses' },
];

/** Only owners and admins may pay themselves, or change what they were paid. */
export const mayPayTo = (
  payeeMemberId: string | null | undefined,
  viewer: { memberId: string; roles: readonly string[] },
): boolean => payeeMemberId !== viewer.memberId || viewer.roles.includes('owner') || viewer.roles.includes('admin');

/** A treatment's price, and the doctor's shares. */
export const TREATMENT_FINANCIAL_COLUMNS = [
  'amount',
  'currency',
  'assigned_organization_member_profit_share',
  'assigned_organization_member_expense_share',
] as const;

/** The permission that is needed to change `TREATMENT_FINANCIAL_COLUMNS`. */
export const treatmentFinancialsEditPermission = (bucket: Bucket): Permission => ({
  action: 'edit_financials',
  on: `${bucket}_treatments`,
});

/**
 * The permission that is needed to write what belongs to a treatment. An `entity` is a record of its own, such as lab
 * work or a document; a `field` is a value of the treatment itself.
 */
export const classifyTreatmentChild = ({
  op,
  bucket,
  shape,
}: {
  op: WriteOperation;
  bucket: Bucket;
  shape: 'entity' | 'field';
}): Permission => {
  const edit = bucket === 'own' ? 'write' : 'edit';
  const action = shape === 'field' || op === 'update' ? edit : op === 'insert' ? 'add' : 'delete';
  return { action, on: `${bucket}_treatments` };
};
