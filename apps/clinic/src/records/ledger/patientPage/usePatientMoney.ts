import { useDeferredValue, useMemo } from 'react';
import { useLiveSuspenseQuery, useSystemStatus } from '#/library/data/liveQueries';
import { useCurrencyCardRank } from '#/records/money/rates/convertedTotals/viewCurrencies';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';
import { toCurrencyBalance } from '../patientBalance/balanceState';
import { createBuildPatientBalanceQuery } from '../patientBalance/createBuildPatientBalanceQuery';
import { patientBalanceScope } from './patientBalanceScope';
import { usePatientCreditState } from './usePatientCreditState';
import { usePatientTransactionsFilters } from './usePatientTransactionsFilters';

/** The balances and credit on a patient's or treatment's page, as far as the member may know them. */
export const usePatientMoney = () => {
  const { context, state, clearFilters } = usePatientTransactionsFilters();
  const viewer = useTreatmentViewer();
  // Deferred, so that the previous amounts stay on screen while the new ones load.
  const scope = useDeferredValue(useMemo(() => patientBalanceScope(state, context), [state, context]));
  const build = useMemo(() => createBuildPatientBalanceQuery(scope, viewer), [scope, viewer]);
  const { data } = useLiveSuspenseQuery(build, 'patient:balance');
  const balances = useMemo(() => data.map(toCurrencyBalance), [data]);
  const rankOf = useCurrencyCardRank();
  const { state: credit, isLoading } = usePatientCreditState(context, rankOf);
  // Before the first sync has completed, missing rows would look like a debt or like credit.
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  return {
    ...context,
    balances,
    credit,
    isLoading,
    isSynced,
    isEmpty: !isSynced || (balances.length === 0 && !credit),
    filters: scope.filters,
    clearFilters,
    readsOwn: viewer.bills.own && viewer.prices.own,
    readsOthers: viewer.bills.others && viewer.prices.others,
  };
};
export type PatientMoney = ReturnType<typeof usePatientMoney>;
