import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { type ComponentProps, useMemo } from 'react';
import { onlyWhileFollowed } from '#/library/data/LiveQuery';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { searchTermsOf, whereFound } from '#/library/lists/paging/whereFound';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useOrganization } from '#/library/user/organizationContext';
import { PatientRecordFormLayer } from '#/records/patients/form/PatientRecordFormLayer';
import { patientFromSearch } from '#/records/patients/form/patientFromSearch';

type Asked = { organizationId: string; typed: string; country: string | null | undefined };

/** Whom a search finds, whatever the list's filters hide. Numbers stay with their owners in the archive, too. */
const createBuildFoundQuery = ({ organizationId, typed, country }: Asked) =>
  onlyWhileFollowed((db: Kysely<ClinicDatabase>) => {
    const patients = db
      .selectFrom('patient_profiles')
      .select('id')
      .where('organization_id', '=', organizationId)
      .$if(!/\p{N}/u.test(typed), (query) => query.where('archived_at', 'is', null));
    return whereFound(patients, 'patient_profiles', searchTermsOf(typed, country)).limit(1);
  });

type Props = ComponentProps<typeof PatientRecordFormLayer> & {
  isOpen: boolean;
  /** What was searched for in vain before a new patient is added. */
  searchTerm: string;
};

/** The form of the patients' list. It has what was searched for, unless that is somebody whom the list doesn't show. */
export default function SearchedPatientForm({ searchTerm, initialValues, ...form }: Props) {
  const { organizationId } = useOrganization();
  const country = useHomeCountry();
  const typed = form.isOpen ? searchTerm.trim() : '';
  const build = useMemo(
    () => (typed ? createBuildFoundQuery({ organizationId, typed, country }) : skipToken),
    [organizationId, typed, country],
  );
  const { data: found, isLoading } = useLiveQuery(build, 'patients:searched');
  if (isLoading) return null;
  return (
    <PatientRecordFormLayer {...form} initialValues={found?.length === 0 ? patientFromSearch(typed) : initialValues} />
  );
}
