import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { fromDbBool } from '../../library/data/dbHelpers';
import { useLiveSuspenseQuery } from '../../library/data/liveQueries';
import { useOrganization } from '../../library/user/organizationContext';

export const DEFAULT_REMINDERS_LEAD_HOURS = 24;

const createBuildRemindersPreferencesQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('organization_preferences')
    .select(['reminders_enabled', 'reminders_lead_hours'])
    .where('organization_id', '=', organizationId);

/** Whether the clinic reminds its patients of their appointments, and how many hours ahead. */
export const useRemindersPreferences = () => {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildRemindersPreferencesQuery(organizationId), [organizationId]);
  const [stored] = useLiveSuspenseQuery(build, 'organization:reminders').data;
  return {
    enabled: fromDbBool(stored?.reminders_enabled),
    leadHours: stored?.reminders_lead_hours ?? DEFAULT_REMINDERS_LEAD_HOURS,
  };
};
