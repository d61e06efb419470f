import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { PageList } from '../../components/lists/PageList';
import { Text } from '../../components/Text';
import { useLiveQuery } from '../../library/data/liveQueries';
import { usePatientId } from '../patients/PatientIdProvider';
import { useImpliedTreatmentId } from '../treatments/impliedContext';

const createBuildDocumentNamesQuery = (patientId: string, treatmentId?: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('patient_documents')
    .select(['id', 'name'])
    .where('patient_profile_id', '=', patientId)
    .$if(treatmentId !== undefined, (query) => query.where('treatment_id', '=', treatmentId ?? ''));

/** A patient's photos, X-rays and papers; on a treatment's page, those of that treatment. */
export function PatientDocuments() {
  const patientId = usePatientId();
  const treatmentId = useImpliedTreatmentId();
  const build = useMemo(() => createBuildDocumentNamesQuery(patientId, treatmentId), [patientId, treatmentId]);
  const { data, error } = useLiveQuery(build, 'patient:documents');
  if (error) throw error;
  if (!data) return null;
  return (
    <PageList
      rows={data}
      keyOf={({ id }) => id}
      placeKey={`patient-documents:${patientId}:${treatmentId ?? ''}`}
      renderItem={({ item }) => <Text className="px-4 py-2">{item.name}</Text>}
      testID="patient-documents"
    />
  );
}
