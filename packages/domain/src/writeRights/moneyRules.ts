/*
 * Decides the rights for payments, their amounts in other currencies, payment groups, wallets and
 * expense categories. A payment is judged by its kind, its treatment and patient, and who recorded
 * it, once for each version of the row. Amounts in other currencies borrow the right of their
 * payment, which they look up through the write's context.
 */
import { classifyTransaction } from '../permissions.ts';
import type { StoredRow } from '../tables.ts';
import { NON_PNL_WALLET_KINDS } from '../transactionKinds.ts';
import {
  ACTIONS,
  always,
  byResource,
  isOwn,
  keyOf,
  type Operation,
  type Rule,
  type Rules,
  type WriteContext,
} from './rule.ts';

const moneyRight = (row: StoredRow<'transactions'>, op: Operation, context: WriteContext) => {
  // Nobody pays himself with the right to take money for his own treatments.
  if (row.kind === 'paid_by_organization_to_organization_member') {
    return `non_own_transactions.${op === 'update' ? 'write' : ACTIONS[op]}`;
  }
  // Capital and transfers move the wallets' own money, whatever treatment such a row names.
  const treatmentId = (NON_PNL_WALLET_KINDS as readonly unknown[]).includes(row.kind) ? null : row.treatment_id;
  // Stays undefined for the kinds excluded above, and their assigned member is then passed on as
  // null.
  const treatment = treatmentId ? context.read('treatments', treatmentId) : undefined;
  // Another patient's debts are no part of an own treatment, though the row names one.
  const isOfPatient = [null, undefined, treatment?.patient_profile_id].includes(row.patient_profile_id);
  // If the row names patient B but the treatment is of patient A, the treatment's member is left
  // out and null goes along instead. A row without a patient keeps the member.
  return keyOf(
    classifyTransaction({
      op,
      treatmentId,
      treatmentAssignedMemberId: (isOfPatient && treatment?.assigned_organization_member_id) || null,
      kind: row.kind,
      createdByMemberId: row.created_by_member_id,
      viewerMemberId: context.viewer.memberId,
    }),
  );
};

const paymentGroup: Rule<'payment_groups'> = (write) => {
  const { operation, versions } = write;
  return versions.map(({ kind, created_by_member_id }) => {
    if (kind === 'wallet_transfer') return `wallet_transfers.${operation === 'delete' ? 'delete' : 'add'}`;
    if (operation === 'insert') {
      return kind === 'member_payout'
        ? 'non_own_transactions.add'
        : ['own_transactions.add', 'non_own_transactions.add', 'own_org_expenses.add'];
    }
    // Reached by updates and deletions alike. A payout to a member takes the right for others'
    // payments even from the one who recorded it.
    const own = isOwn(created_by_member_id, write);
    if (kind === 'lab_payment') return own ? 'own_org_expenses.edit' : 'non_own_org_expenses.edit';
    return own && kind !== 'member_payout'
      ? ['own_transactions.write', 'non_own_transactions.write']
      : 'non_own_transactions.write';
  });
};

export const moneyRules: Rules = {
  transactions: (write) => {
    const { operation, after, versions, changesOnly } = write;
    const needed = versions.map((row) => moneyRight(row, operation, write));
    // Whoever deletes a wallet sends its money to the default one, whoever recorded it.
    const leavesWallet = after && !after.wallet_id && changesOnly('wallet_id');
    // Pairs each permission with 'wallets.delete', so either one will do.
    return leavesWallet ? needed.map((permission) => [permission, 'wallets.delete']) : needed;
  },
  transaction_other_currency_amounts: (write) =>
    write.versions.map(({ transaction_id: id }) => {
      const parent = id ? write.read('transactions', id) : undefined;
      if (!id || !parent) return 'non_own_transactions.write';
      if (write.isNew?.('transactions', id)) return moneyRight(parent, 'insert', write);
      // Either right over the existing payment is enough, as the pair is a single entry.
      return [moneyRight(parent, 'update', write), moneyRight(parent, 'delete', write)];
    }),
  payment_groups: paymentGroup,

  wallets: byResource('wallets'),
  default_wallet_names: always('wallets.edit'),
  expense_categories: byResource('expense_categories'),
};
