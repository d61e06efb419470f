/*
 * Reads and writes the clinic's reminder settings, which are columns of its row in
 * `organization_preferences`. Both reading hooks share one query and one query name; the first
 * suspends until the row is read, the second reports whether it is. Changes pass through
 * `remindersColumns`, which turns them into the columns to store.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { fromDbBool } from '#/library/data/dbHelpers';
import { useLiveQuery, useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { useOrganization } from '#/library/user/organizationContext';
import type { OrganizationPreferences } from '#/library/user/saveOrganizationPreferences';
import { useUpdatePreferences } from '#/library/user/useUpdatePreferences';

/**
 * Stands in for a missing row or a null column. A stored 0 is kept, because `??` replaces only
 * null and undefined.
 */
export const DEFAULT_REMINDERS_LEAD_HOURS = 24;

export type RemindersPreferences = { enabled: boolean; leadHours: number };

const createBuildRemindersPreferencesQuery = rememberBuilders(
  (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('organization_preferences')
      .select(['reminders_enabled', 'reminders_lead_hours'])
      .where('organization_id', '=', organizationId),
);

const QUERY_NAME = 'organization:reminders';

/** Whether the clinic reminds its patients of their appointments, and how many hours ahead. */
export const useRemindersPreferences = (): RemindersPreferences => {
  const { organizationId } = useOrganization();
  const [stored] = useLiveSuspenseQuery(createBuildRemindersPreferencesQuery(organizationId), QUERY_NAME).data;
  const enabled = fromDbBool(stored?.reminders_enabled);
  const leadHours = stored?.reminders_lead_hours ?? DEFAULT_REMINDERS_LEAD_HOURS;
  // Keeps the same object until one of the two values changes, so that it can serve as a
  // dependency or a prop of memoized components.
  return useMemo(() => ({ enabled, leadHours }), [enabled, leadHours]);
};

/** Whether reminders are enabled, without suspending the component until that is known. */
export const useOrgRemindersEnabled = () => {
  const { organizationId } = useOrganization();
  const { data } = useLiveQuery(createBuildRemindersPreferencesQuery(organizationId), QUERY_NAME);
  // A clinic without a row counts as loaded: the result is then an empty list, not undefined, and
  // reminders are off.
  return { enabled: fromDbBool(data?.[0]?.reminders_enabled), isLoaded: data !== undefined };
};

export type RemindersChange = Partial<RemindersPreferences> & {
  /** The clinic's phone number that reminders mention; null for none. */
  preferredPhoneNumberId?: string | null;
};

/** The columns to write; undefined values stay as they are. */
const remindersColumns = ({ enabled, leadHours, preferredPhoneNumberId }: RemindersChange) => {
  // Holds only what was given: `{ enabled: false }` becomes `{ reminders_enabled: 0 }`, and the
  // stored lead hours are not touched.
  const columns: Partial<OrganizationPreferences> = {};
  if (enabled !== undefined) columns.reminders_enabled = Number(enabled);
  if (leadHours !== undefined) columns.reminders_lead_hours = leadHours;
  // Null passes this check and is written, which removes the chosen number. A check for truthiness
  // would lose that.
  if (preferredPhoneNumberId !== undefined) {
    columns.preferred_reminders_message_phone_number_id = preferredPhoneNumberId;
  }
  return columns;
};

export const useUpdateRemindersPreferences = () => useUpdatePreferences(remindersColumns);
