import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';

/** Counts the patients who have agreed to messages, by the same rule as `hasEffectiveReminderConsent`. */
export const createBuildConsentCountQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('patient_profiles')
    .where('organization_id', '=', organizationId)
    .where('archived_at', 'is', null)
    .select(({ fn }) => fn.countAll<number>().as('patients'))
    .select(
      sql<number>`count(case when reminders_opted_out_at is null
        or julianday(agreed_to_reminders_at) > julianday(reminders_opted_out_at) then agreed_to_reminders_at end)`.as(
        'agreed',
      ),
    );
