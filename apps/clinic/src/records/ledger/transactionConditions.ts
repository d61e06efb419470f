import type { ClinicDatabase } from '@quorvelane/domain/tables';
import {
  type KindOfMoney,
  kindsWith,
  MEMBER_PAYMENT_KINDS,
  ORG_EXPENSE_KINDS,
} from '@quorvelane/domain/transactionKinds';
import { expressionBuilder, type RawBuilder, sql } from 'kysely';
import { among } from '#/library/data/among';
import { anyHolds } from '#/library/data/anyHolds';
import { exclusiveEndOfLocalDate } from '#/utils/exclusiveEndOfLocalDate';
import { TREATMENT_ID } from '../treatments/list/treatmentOrderColumns';
import { getTreatmentStatusBoundary, treatmentStatusesPredicate } from '../treatments/status/treatmentStatus';
import { hasIds, walletKeysPredicate } from './ledgerSql';
import { chosenTypes, resolveTransactionTypeFilters, type TransactionFilters } from './transactionFilters';

type Condition = RawBuilder<boolean>;

/**
 * The index `transaction_order` has all columns by which the clinic's money is filtered and sorted. SQLite uses its id
 * only if the expression is written exactly like this. The unary plus keeps it from using smaller indexes, for which it
 * would have to read thousands of rows.
 */
export const TRANSACTION_ID = sql<string>`CAST(${sql.ref('transactions.id')} as TEXT)`;

const given = <Item>(items: readonly Item[] | null, toCondition: (items: readonly Item[]) => Condition) =>
  hasIds(items) ? [toCondition(items)] : [];

type CountsAs = KindOfMoney['countsAs'];
/** The filter that finds each kind of money. */
const FILTERED_BY: Readonly<Record<CountsAs, keyof ReturnType<typeof resolveTransactionTypeFilters>>> = {
  income: 'includeIncome',
  deposit: 'includeCredit',
  expense: 'includeExpenses',
  payout: 'includeExpenses',
  correction: 'includeBalance',
  transfer: 'includeTransfer',
};

/**
 * The kinds of transactions that the filters leave; null for all. A filter by beneficiary leaves payouts and expenses:
 * no other kinds have a payee.
 */
const kindsOf = ({ transactionTypes, beneficiaryMemberIds, expenseCategoryIds }: TransactionFilters) => {
  const types = chosenTypes({ transactionTypes, expenseCategoryIds });
  const included = resolveTransactionTypeFilters(types);
  if (hasIds(beneficiaryMemberIds)) {
    return [...MEMBER_PAYMENT_KINDS, ...(included.includeExpenses ? ORG_EXPENSE_KINDS : [])];
  }
  const chosen = (Object.keys(FILTERED_BY) as CountsAs[]).filter((countsAs) => included[FILTERED_BY[countsAs]]);
  return hasIds(types) ? chosen.flatMap((countsAs) => kindsWith({ countsAs })) : null;
};

const isOfTreatmentWith = (condition: RawBuilder<unknown>): Condition =>
  sql`+transactions.treatment_id in (select ${TREATMENT_ID} from treatments where ${condition})`;

/** Expenses of a deleted category still have its id; they count as uncategorized. */
const hasNoCategory = sql<boolean>`(transactions.expense_category_id is null
  or transactions.expense_category_id not in (select id from expense_categories))`;

/** The conditions of all filters except those by date, for `transactions`. */
export const transactionConditions = (filters: TransactionFilters): Condition[] => [
  ...given(kindsOf(filters), (kinds) => sql`transactions.kind in ${among(kinds)}`),
  ...given(filters.walletKeys, (keys) =>
    walletKeysPredicate(expressionBuilder<ClinicDatabase, 'transactions'>(), keys),
  ),
  ...given(
    filters.beneficiaryMemberIds,
    (ids) => sql`+transactions.payee_organization_association_id in (${sql.join(ids)})`,
  ),
  ...given(filters.patientProfileIds, (ids) =>
    anyHolds([
      sql`transactions.patient_profile_id in (${sql.join(ids)})`,
      // Not `isOfTreatmentWith`: its unary plus would keep SQLite from the index that finds a patient's few rows.
      sql`transactions.treatment_id in (select ${TREATMENT_ID} from treatments
        where patient_profile_id in (${sql.join(ids)}))`,
    ]),
  ),
  ...(filters.treatmentId ? [sql<boolean>`transactions.treatment_id = ${filters.treatmentId}`] : []),
  ...given(filters.treatmentTypeIds, (ids) => isOfTreatmentWith(sql`treatment_type_id in (${sql.join(ids)})`)),
  ...given(filters.expenseCategoryIds, (ids) =>
    anyHolds([
      sql`transactions.expense_category_id in (${sql.join(ids)})`,
      ...(ids.includes(null) ? [hasNoCategory] : []),
    ]),
  ),
  ...given(filters.treatmentStatuses, (statuses) =>
    isOfTreatmentWith(treatmentStatusesPredicate(statuses, getTreatmentStatusBoundary())),
  ),
];

/** The conditions of the filters by date, for an instant. The last day is included. */
export const dayConditions = (
  { startDate, endDate }: TransactionFilters,
  instant: RawBuilder<unknown>,
): Condition[] => [
  ...(startDate ? [sql<boolean>`${instant} >= ${startDate}`] : []),
  ...(endDate ? [sql<boolean>`${instant} < ${exclusiveEndOfLocalDate(endDate)}`] : []),
];
