import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { impossible } from '../../../library/lists/paging/impossible';

/** How many money rows a treatment has in each currency; none for a treatment that is not stored yet. */
export const createBuildTransactionCountAndCurrencyQuery =
  (treatmentId: string | null | undefined) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('transactions')
      .select(({ fn }) => [fn.count<number>('id').as('count'), 'currency'])
      .$if(!treatmentId, (query) => query.where(impossible))
      .$if(Boolean(treatmentId), (query) => query.where('treatment_id', '=', treatmentId ?? ''))
      .groupBy('currency');
