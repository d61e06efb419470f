/*
 * Builds the conditions that narrow the shared query of account payments down to one lab. A
 * transaction belongs to a lab only through its lab_work_item_id, so an expense without one is not
 * listed. The conditions are kept apart from the query so that others, such as the sums of days,
 * can apply the same ones.
 */
import { ORG_EXPENSE_KINDS } from '@quorvelane/domain/transactionKinds';
import { type RawBuilder, sql } from 'kysely';
import { among } from '#/library/data/among';
import { arabicLikeContains } from '#/library/data/search/arabicLikeContains';
import { hasIds } from '#/records/ledger/ledgerSql';
import { accountPaymentConditions } from '#/screens/transactions/accounts/payments/accountPaymentConditions';
import { createBuildAccountPaymentsQuery } from '#/screens/transactions/accounts/payments/createBuildAccountPaymentsQuery';
import type { LabTransactionsFilters } from '../labPage';

/**
 * The condition stands inside the subquery, so bare columns such as name and lab_id are those of
 * lab_work_items.
 */
const isForWork = (condition: RawBuilder<unknown>) =>
  sql<boolean>`transactions.lab_work_item_id in (select id from lab_work_items where ${condition})`;

/**
 * The services are names of work and are handled here. The remaining filters go to
 * accountPaymentConditions. A missing or empty list adds no condition, because "in ()" would match
 * nothing.
 */
type Options = { organizationId: string; labId: string; filters?: LabTransactionsFilters };

/** What the clinic paid a lab for its work. */
export const labPayments = ({ organizationId, labId, filters: { services, ...filters } = {} }: Options) => ({
  organizationId,
  conditions: [
    sql<boolean>`transactions.kind in ${among(ORG_EXPENSE_KINDS)}`,
    isForWork(sql`lab_id = ${labId}`),
    ...accountPaymentConditions(filters),
    ...(hasIds(services) ? [isForWork(sql`name in (${sql.join(services)})`)] : []),
  ],
  // Lets a searched word match the name of the work as well, in addition to what the shared query
  // searches.
  isAlsoFound: (word: string) => [isForWork(arabicLikeContains(sql.ref('name'), word))],
  idOrder: 'asc' as const,
});

export const createBuildLabTransactionsQuery = (options: Options) =>
  createBuildAccountPaymentsQuery(labPayments(options));
