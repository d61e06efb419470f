import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { impossible } from '#/library/lists/paging/impossible';

/** The currency in which a treatment is priced; no row without a treatment. */
export const createBuildTreatmentCurrencyQuery =
  (treatmentId: string | null | undefined, fallback: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('treatments')
      .select(sql<string>`coalesce(treatments.currency, ${fallback})`.as('currency'))
      .where((row) => (treatmentId ? row('treatments.id', '=', treatmentId) : impossible(row)));
