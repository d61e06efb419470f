import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { type ComponentProps, useMemo } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { isAgeUnknown } from '#/records/patients/list/agePredicate';
import { PatientAdvancedFilterDialog } from './PatientAdvancedFilterDialog';

/** One patient of a clinic whose age is unknown, if it has any. */
const createBuildAgelessPatientQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('patient_profiles')
    .select('id')
    .where('organization_id', '=', organizationId)
    .where(isAgeUnknown)
    .limit(1);

type Props = Omit<ComponentProps<typeof PatientAdvancedFilterDialog>, 'hasUnsetDobPatients'>;

/** The filter by age of the open clinic's patients. */
export default function PatientAgeFilter(props: Props) {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildAgelessPatientQuery(organizationId), [organizationId]);
  // Where every age is known, this reads all patients: not again with each change while nobody filters by age.
  const { data } = useLiveQuery(props.isOpen ? build : skipToken, 'patients:ageless');
  return <PatientAdvancedFilterDialog {...props} hasUnsetDobPatients={Boolean(data?.length)} />;
}
