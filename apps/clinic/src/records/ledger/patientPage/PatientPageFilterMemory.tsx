import { useRestoreUrlStateOnFocus } from '#/library/lists/urlState/useRestoreUrlStateOnFocus';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { patientPageParsers } from './patientPageParsers';
import { isLegacyPatientTransactionsKey } from './translateLegacyPatientTransactionsQuery';

type Props = {
  patientId: string;
  /** The treatment whose page is open; it has its own filters. */
  treatmentId?: string;
};

/** Renders nothing. It restores the filters that the user last had on this patient's page. */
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
