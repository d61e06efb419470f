import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { impossible } from '#/library/lists/paging/impossible';

/** How many money rows a treatment has in each currency; none for a treatment that is not stored yet. */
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
 * In which currencies a treatment can still be priced: in any until somebody has paid, then in its own alone, or in
 * one that was paid where it had none. In another, nobody could tell what is left to pay.
 */
export const currenciesAfter = (payments: Payments | undefined, stored: string | null | undefined) => {
  const paid = (payments ?? []).flatMap(({ currency }) => currency || stored || []);
  if (paid.length === 0) return undefined;
  return stored ? [stored] : paid;
};
