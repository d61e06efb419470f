import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { type OrgPhoneNumber, useOrgPhoneNumbers } from './useOrgPhoneNumbers';

export type PreferredReminderPhone = {
  /** The stored id, even if the clinic no longer has that number. */
  phoneNumberId: string | null;
  phone: OrgPhoneNumber | null;
  isLoaded: boolean;
  /** Whether the chosen number is unverified: then messages name none. */
  isUnverifiedSelection: boolean;
};

const createBuildPreferredPhoneQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('organization_preferences')
    .select('preferred_reminders_message_phone_number_id')
    .where('organization_id', '=', organizationId);

/** The number at which patients are told to call the clinic. */
export const usePreferredReminderPhone = (): PreferredReminderPhone => {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildPreferredPhoneQuery(organizationId), [organizationId]);
  const { data } = useLiveQuery(build, 'organization:reminder-phone');
  const { numbers } = useOrgPhoneNumbers();
  const phoneNumberId = data?.[0]?.preferred_reminders_message_phone_number_id ?? null;
  const phone = numbers.find(({ id }) => id === phoneNumberId) ?? null;
  return {
    phoneNumberId,
    phone,
    isLoaded: data !== undefined,
    isUnverifiedSelection: phone !== null && !phone.isVerified,
  };
};
