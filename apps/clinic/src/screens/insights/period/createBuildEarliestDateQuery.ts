import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';

/** Since when the clinic has data: its first payment, treatment or patient, whichever is the earliest. */
export const createBuildEarliestDateQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) => {
  // Each of the three reads only the first entry of an index.
  const paid = db
    .selectFrom('transactions')
    .where('organization_id', '=', organizationId)
    .where('paid_at', 'is not', null)
    .orderBy('paid_at')
    .limit(1)
    .select('paid_at');
  const treated = db
    .selectFrom('treatments')
    .where('starts_at', 'is not', null)
    .where(({ exists, selectFrom }) =>
      exists(
        selectFrom('patient_profiles')
          .whereRef('patient_profiles.id', '=', 'treatments.patient_profile_id')
          .where('organization_id', '=', organizationId)
          .select('id'),
      ),
    )
    .orderBy('starts_at')
    .limit(1)
    .select('starts_at');
  const filed = db
    .selectFrom('patient_profiles')
    .where('organization_id', '=', organizationId)
    .orderBy('created_at')
    .limit(1)
    .select('created_at');
  return db
    .selectFrom(sql`(select ${paid} as day union all select ${treated} union all select ${filed})`.as('firsts'))
    .select(sql<string | null>`min(day)`.as('earliest_date'));
};
