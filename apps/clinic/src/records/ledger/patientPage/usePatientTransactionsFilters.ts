/*
 * Keeps the transaction filters in URL state and narrows them by the patient and treatment that
 * surround the page. Reading passes the raw state through the helpers of
 * `patientTransactionsFilters` together with that context. Writing goes the other way: new filters
 * become a patch, and clearing becomes a set of keys, both handed to the same `setState`. The next
 * render then derives everything from the changed state, so no second copy of the filters is held
 * here.
 */
import { useCallback, useMemo } from 'react';
import { clearKeys } from '#/library/lists/selections';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { usePatientId } from '#/records/patients/PatientIdProvider';
import { useImpliedTreatmentId } from '#/records/treatments/impliedContext';
import type { TransactionFilters } from '../transactionFilters';
import { patientTransactionsParsers } from './patientPageParsers';
import {
  hasPatientTransactionsFilters,
  patientTransactionsFilterKeys,
  patientTransactionsFilterState,
  patientTransactionsHiddenFields,
  patientTransactionsUrlPatch,
} from './patientTransactionsFilters';

/** The transaction filters of the open patient's or treatment's page. The page's address holds them. */
export const usePatientTransactionsFilters = () => {
  const patientId = usePatientId();
  // Outside a treatment the id becomes null, so the helpers get one value for "no treatment".
  const treatmentId = useImpliedTreatmentId() ?? null;
  const { organizationId } = useNullableOrganization();
  const [state, setState] = useUrlState(patientTransactionsParsers, organizationId);
  // One memo for all four values keeps their identities stable until the state or the context
  // changes.
  const narrowed = useMemo(() => {
    const context = { patientId, treatmentId };
    return {
      context,
      filters: patientTransactionsFilterState(state, context),
      hiddenFields: patientTransactionsHiddenFields(context),
      hasFilters: hasPatientTransactionsFilters(state, context),
    };
  }, [state, patientId, treatmentId]);
  const setFilters = useCallback(
    (filters: TransactionFilters) => setState(patientTransactionsUrlPatch(filters, { treatmentId })),
    [setState, treatmentId],
  );
  const clearFilters = useCallback(
    () => setState(clearKeys(patientTransactionsFilterKeys({ treatmentId }))),
    [setState, treatmentId],
  );
  return { ...narrowed, state, setFilters, clearFilters };
};
