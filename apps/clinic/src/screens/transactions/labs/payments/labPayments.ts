import { type RawBuilder, sql } from 'kysely';
import { arabicLikeContains } from '../../../../library/data/search/arabicLikeContains';
import { hasIds } from '../../../../records/ledger/ledgerSql';
import { accountPaymentConditions } from '../../accounts/payments/accountPaymentConditions';
import { createBuildAccountPaymentsQuery } from '../../accounts/payments/createBuildAccountPaymentsQuery';
import type { LabTransactionsFilters } from '../labPage';

const isForWork = (condition: RawBuilder<unknown>) =>
  sql<boolean>`transactions.lab_work_item_id in (select id from lab_work_items where ${condition})`;

/** What the filters ask of a row of `transactions`. */
export const labPaymentFilterConditions = ({ services, ...filters }: LabTransactionsFilters) => [
  ...accountPaymentConditions(filters),
  ...(hasIds(services) ? [isForWork(sql`name in (${sql.join(services)})`)] : []),
];

type Options = { organizationId: string; labId: string; filters?: LabTransactionsFilters };

/** What the clinic paid a lab for its work. */
export const labPayments = ({ organizationId, labId, filters = {} }: Options) => ({
  organizationId,
  conditions: [
    sql<boolean>`transactions.kind = 'paid_by_organization_as_expense'`,
    isForWork(sql`lab_id = ${labId}`),
    ...labPaymentFilterConditions(filters),
  ],
  isAlsoFound: (word: string) => [isForWork(arabicLikeContains(sql.ref('name'), word))],
  idOrder: 'asc' as const,
});

export const createBuildLabTransactionsQuery = (options: Options) =>
  createBuildAccountPaymentsQuery(labPayments(options));
