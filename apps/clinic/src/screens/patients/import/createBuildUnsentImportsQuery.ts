import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { watchesTables } from '../../../library/data/liveQueries';

const UNSENT_IMPORTS = sql<{ count: number }>`(
  SELECT count(*) AS count FROM ps_crud
  WHERE data ->> 'type' = 'patient_profiles' AND data ->> 'op' = 'PUT'
  GROUP BY tx_id HAVING count(*) > 1
)`;

/** How many patients the server does not have yet that were stored together: null without any. */
export const createBuildUnsentImportsQuery = () => (db: Kysely<ClinicDatabase>) =>
  watchesTables(
    db.selectFrom(UNSENT_IMPORTS.as('imports')).select(({ fn }) => fn.sum<number | null>('count').as('count')),
    ['ps_crud'],
  );
