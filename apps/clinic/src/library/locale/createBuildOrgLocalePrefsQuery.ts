import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '../data/rememberBuilders';

/** How one clinic wants its numbers, times and amounts written, and how it is called. */
export const createBuildOrgLocalePrefsQuery = rememberBuilders(
  (organizationId: string | null) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('organizations')
      .leftJoin('organization_preferences', 'organization_preferences.organization_id', 'organizations.id')
      .where('organizations.id', '=', organizationId ?? '')
      .select([
        'organization_preferences.hour_cycle',
        'organization_preferences.numbering_system',
        'organizations.name',
        'organizations.locale',
        'organizations.country',
        'organizations.timezone',
        'organization_preferences.currency_display_preference',
        'organization_preferences.enabled_currencies',
      ]),
);
