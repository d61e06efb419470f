import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { dayConditions, transactionConditions } from '../transactionConditions';
import type { TransactionFilters } from '../transactionFilters';
import { type LedgerDay, sumsOfDays } from './sumsOfDays';

/** The net totals of the given days in the clinic's ledger. */
export const createBuildDailyTransactionSumsQuery =
  (organizationId: string, filters: TransactionFilters, displayCurrency: string, days: readonly LedgerDay[]) =>
  (db: Kysely<ClinicDatabase>) =>
    sumsOfDays(db, {
      conditions: [
        sql`transactions.organization_id = ${organizationId}`,
        ...transactionConditions(filters),
        ...dayConditions(filters, sql.ref('transactions.paid_at')),
      ],
      displayCurrency,
      days,
    });
