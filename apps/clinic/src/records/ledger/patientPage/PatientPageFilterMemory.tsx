import { useRestoreUrlStateOnFocus } from '#/library/lists/urlState/useRestoreUrlStateOnFocus';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { patientPageParsers } from './patientPageParsers';
import { isLegacyPatientTransactionsKey } from './translateLegacyPatientTransactionsQuery';

type Props = {
  patientId: string;
  /** On a treatment's page, which has filters of its own. */
  treatmentId?: string;
};

/** Draws nothing: gives whoever comes back to a patient the filters with which they left. */
export function PatientPageFilterMemory({ patientId, treatmentId }: Props) {
  const { organizationId } = useNullableOrganization();
  const place = treatmentId ? `${patientId}:treatment:${treatmentId}` : patientId;
  useRestoreUrlStateOnFocus({
    storageKey: `patientPageFilters.v1:${organizationId}:${place}`,
    parsers: patientPageParsers,
    clinicId: organizationId,
    isIntentKey: isLegacyPatientTransactionsKey,
  });
  return null;
}
