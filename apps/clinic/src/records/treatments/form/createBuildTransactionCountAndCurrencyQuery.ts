import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { impossible } from '#/library/lists/paging/impossible';

/** Counts a treatment's transactions in each currency; no rows without a treatment id. */
export const createBuildTransactionCountAndCurrencyQuery =
  (treatmentId: string | null | undefined) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('transactions')
      .select(({ fn }) => [fn.count<number>('id').as('count'), 'currency'])
      .$if(!treatmentId, (query) => query.where(impossible))
      .$if(Boolean(treatmentId), (query) => query.where('treatment_id', '=', treatmentId ?? ''))
      .groupBy('currency');

type Payments = readonly { currency: string | null }[];

/**
 * The currencies that a treatment may have after payments: only its own or, if it had none, those of the payments. In
 * another currency, the remaining amount could not be calculated. Undefined if there are no payments: any is possible.
 */
export const currenciesAfter = (payments: Payments | undefined, stored: string | null | undefined) => {
  const paid = (payments ?? []).flatMap(({ currency }) => currency || stored || []);
  if (paid.length === 0) return undefined;
  return stored ? [stored] : paid;
};
