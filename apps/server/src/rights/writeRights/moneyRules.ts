import { kindOfPayment } from '@quorvelane/domain/paymentGroupKinds';
import {
  classifyTransaction,
  mayPayTo,
  memberPayoutPermissions,
  type WriteOperation,
} from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import {
  isOfKind,
  MEMBER_PAYMENT_KINDS,
  NON_PNL_WALLET_KINDS,
  PATIENT_CREDIT_DEPOSIT_KINDS,
  PATIENT_CREDIT_WITHDRAWAL_KINDS,
} from '@quorvelane/domain/transactionKinds';
import {
  always,
  byResource,
  isOwn,
  keyOf,
  type NeededPermissions,
  type Rules,
  type Write,
  type WriteContext,
} from './rule.ts';

/** Kinds of money that count for no treatment, even if the row names one. */
const KINDS_WITHOUT_TREATMENT: readonly unknown[] = [...NON_PNL_WALLET_KINDS, ...PATIENT_CREDIT_DEPOSIT_KINDS];

/** What a lab is paid belongs to the treatment that needed its work, whether the row names it or not. */
const paidTreatmentId = (row: StoredRow<'transactions'>, { read }: WriteContext) =>
  row.treatment_id ?? ((row.lab_work_item_id && read('lab_work_items', row.lab_work_item_id)?.treatment_id) || null);

const isPayout = ({ kind }: StoredRow<'transactions'>) => isOfKind(MEMBER_PAYMENT_KINDS, kind);

const paysOneself = (row: StoredRow<'transactions'>, { viewer }: WriteContext) =>
  isPayout(row) && !mayPayTo(row.payee_organization_association_id, viewer);

const moneyRights = (row: StoredRow<'transactions'>, op: WriteOperation, context: WriteContext): string[] => {
  // A payout needs more than the right to take money for the treatment that it names.
  if (isPayout(row)) return memberPayoutPermissions(op).map(keyOf);
  const treatmentId = KINDS_WITHOUT_TREATMENT.includes(row.kind) ? null : paidTreatmentId(row, context);
  const treatment = treatmentId ? context.read('treatments', treatmentId) : undefined;
  // Another patient's debts are no part of an own treatment, though the row names one.
  const isOfPatient = [null, undefined, treatment?.patient_profile_id].includes(row.patient_profile_id);
  const needed = classifyTransaction({
    op,
    treatmentId,
    treatmentAssignedMemberId: (isOfPatient && treatment?.assigned_organization_member_id) || null,
    kind: row.kind,
    createdByMemberId: row.created_by_member_id,
    viewerMemberId: context.viewer.memberId,
  });
  return [keyOf(needed)];
};

const isAppliedCredit = (row: StoredRow<'transactions'> | undefined) =>
  isOfKind(PATIENT_CREDIT_WITHDRAWAL_KINDS, row?.kind);

/** Taking from a patient's credit needs the right to see it. Giving some back needs no more than changing the row. */
const CREDIT_RIGHT = 'non_own_transactions.read';

const takesCredit = ({ before, after, changes, isUnseen }: Write<'transactions'>): boolean =>
  isAppliedCredit(after) &&
  (!before ||
    isUnseen('amount') ||
    changes('currency') ||
    changes('preferred_display_currency') ||
    Number(after?.amount) > Number(before.amount));

const ADDS_MONEY = ['own_transactions.add', 'non_own_transactions.add', 'own_org_expenses.add'];

const paymentRights = (payment: StoredRow<'payment_groups'>, write: Write<'payment_groups'>): NeededPermissions => {
  const { operation } = write;
  const isOwnPayment = isOwn(payment.created_by_member_id, write);
  switch (kindOfPayment(payment.kind)?.whose) {
    case 'clinic':
      return [`wallet_transfers.${operation === 'delete' ? 'delete' : 'add'}`];
    case 'member':
      return memberPayoutPermissions(operation === 'insert' ? 'insert' : 'update').map(keyOf);
    case 'lab':
      if (operation === 'insert') return [ADDS_MONEY];
      return [isOwnPayment ? 'own_org_expenses.edit' : 'non_own_org_expenses.edit'];
    case 'patient':
    case undefined:
      if (operation === 'insert') return [ADDS_MONEY];
      return [isOwnPayment ? ['own_transactions.write', 'non_own_transactions.write'] : 'non_own_transactions.write'];
  }
};

export const moneyRules: Rules = {
  transactions: (write) => {
    const { operation, after, versions, changesOnly } = write;
    const needed = versions.flatMap((row) => moneyRights(row, operation, write));
    if (takesCredit(write)) needed.push(CREDIT_RIGHT);
    // Deleting a wallet moves its money to the default one, whoever recorded that money.
    const leavesWallet = after && !after.wallet_id && changesOnly('wallet_id');
    if (leavesWallet) return needed.map((permission) => [permission, 'wallets.delete']);
    return versions.some((row) => paysOneself(row, write)) ? undefined : needed;
  },
  transaction_other_currency_amounts: (write) => {
    const parents = write.versions.map(({ transaction_id: id }) => (id ? write.read('transactions', id) : undefined));
    if (parents.some((parent) => parent && paysOneself(parent, write))) return undefined;
    return parents.flatMap((parent): NeededPermissions => {
      if (!parent) return ['non_own_transactions.write'];
      const edit = moneyRights(parent, 'update', write);
      // An entered amount is deleted with its payment, or while that is edited.
      if (write.operation === 'delete') {
        const removal = moneyRights(parent, 'delete', write);
        return edit.map((permission, index) => [permission, removal[index] ?? permission]);
      }
      const needed = write.isNew?.('transactions', parent.id) ? moneyRights(parent, 'insert', write) : edit;
      // Amounts in other currencies than that of the credit are only converted ones.
      const isOfCredit = write.versions.some(({ currency }) => currency === parent.preferred_display_currency);
      return isAppliedCredit(parent) && isOfCredit ? [...needed, CREDIT_RIGHT] : needed;
    });
  },
  payment_groups: (write) => write.versions.flatMap((payment) => paymentRights(payment, write)),

  wallets: byResource('wallets'),
  default_wallet_names: always('wallets.edit'),
  expense_categories: byResource('expense_categories'),
};
