import type { Ability } from '@quorvelane/domain/permissions';
import { ALL_PAYMENTS, usePartRemarkFor } from '#/records/team/usePartRemark';
import { hasIds } from '../ledgerSql';
import { chosenTypes, resolveTransactionTypeFilters, type TransactionFilters } from '../transactionFilters';

type Abilities = readonly Ability[];

const GENERAL_EXPENSES: Abilities = [
  { on: 'own_org_expenses', action: 'read' },
  { on: 'non_own_org_expenses', action: 'read' },
];

/** The abilities needed to read all transactions that pass the filters. */
const abilitiesToRead = (filters: TransactionFilters): Abilities => {
  const { patientProfileIds, treatmentId, treatmentTypeIds, treatmentStatuses } = filters;
  // Expenses for a treatment can be read with its payments.
  if (hasIds(patientProfileIds) || treatmentId || hasIds(treatmentTypeIds) || hasIds(treatmentStatuses)) {
    return ALL_PAYMENTS;
  }
  const included = resolveTransactionTypeFilters(chosenTypes(filters));
  return [
    ...(included.includeIncome || included.includeCredit || included.includeExpenses ? ALL_PAYMENTS : []),
    ...(included.includeExpenses ? GENERAL_EXPENSES : []),
    ...(included.includeBalance ? [{ on: 'wallet_balancing', action: 'read' } as const] : []),
    ...(included.includeTransfer ? [{ on: 'wallet_transfers', action: 'read' } as const] : []),
  ];
};

/** Says in the head of a file of transactions that its writer may read only a part of them. */
export const useMoneyRemark = (filters: TransactionFilters) => usePartRemarkFor('المعاملات', abilitiesToRead(filters));
