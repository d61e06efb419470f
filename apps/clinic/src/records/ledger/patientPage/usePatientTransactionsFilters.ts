import { useCallback, useMemo } from 'react';
import { clearKeys } from '../../../library/lists/selections';
import { useUrlState } from '../../../library/lists/urlState/useUrlState';
import { useNullableOrganization } from '../../../library/user/organizationContext';
import { usePatientId } from '../../patients/PatientIdProvider';
import { useImpliedTreatmentId } from '../../treatments/impliedContext';
import { patientTransactionsParsers } from './patientPageParsers';

type FilterKey = keyof typeof patientTransactionsParsers;

const KEYS = Object.keys(patientTransactionsParsers) as FilterKey[];
/** On a treatment's page they are given by the treatment. */
const KEYS_OF_TREATMENTS: readonly FilterKey[] = ['xStatus', 'xServices', 'xTreatment'];

export const patientTransactionsFilterKeys = ({ treatmentId }: { treatmentId: string | null }) =>
  treatmentId ? KEYS.filter((key) => !KEYS_OF_TREATMENTS.includes(key)) : KEYS;

/** What narrows the money of the patient, or of the treatment, whose page is open; the page's address holds it. */
export const usePatientTransactionsFilters = () => {
  const patientId = usePatientId();
  const treatmentId = useImpliedTreatmentId() ?? null;
  const { organizationId } = useNullableOrganization();
  const [state, setState] = useUrlState(patientTransactionsParsers, organizationId);
  const context = useMemo(() => ({ patientId, treatmentId }), [patientId, treatmentId]);
  const clearFilters = useCallback(
    () => setState(clearKeys(patientTransactionsFilterKeys({ treatmentId }))),
    [setState, treatmentId],
  );
  return { context, state, clearFilters };
};
