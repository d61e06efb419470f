/*
 * Counts a patient's appointments with a live query and shows the number in the locale's digits.
 * The patient comes from the surrounding provider, and the query is skipped until the component is
 * painted and the first sync is complete.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { Text } from '#/components/Text';
import { useIsPainted } from '#/components/useIsPainted';
import { skipToken, useLiveQuery, useSystemStatus } from '#/library/data/liveQueries';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { useLocale } from '#/library/locale/LocaleProvider';
import { usePatientId } from '#/records/patients/PatientIdProvider';

/**
 * Appointments without a start are left out. The status isn't looked at, so cancelled ones count
 * too.
 */
const createBuildAppointmentCountQuery = rememberBuilders(
  (patientId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('patient_appointments')
      .where('patient_profile_id', '=', patientId)
      .where('starts_at', 'is not', null)
      .select(({ fn }) => fn.countAll<number>().as('count')),
);

/** The number of appointments in a patient's tab, beside its name; hidden until the first sync is complete. */
export function AppointmentCount() {
  const patientId = usePatientId();
  const { numberFormatter } = useLocale();
  const { isFirstSyncCompleted } = useSystemStatus();
  const isWanted = useIsPainted() && isFirstSyncCompleted;
  const { data } = useLiveQuery(isWanted ? createBuildAppointmentCountQuery(patientId) : skipToken);
  const count = data?.[0]?.count;
  // A skipped query, a missing result and a count of 0 all show nothing, so a zero never stands
  // beside the tab's name.
  return count ? (
    <Text className="font-num text-typography-500 text-xs">{` ${numberFormatter.format(count)}`}</Text>
  ) : null;
}
