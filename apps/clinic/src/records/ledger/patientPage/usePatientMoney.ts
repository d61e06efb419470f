import { useDeferredValue, useMemo } from 'react';
import { useLiveSuspenseQuery, useSystemStatus } from '#/library/data/liveQueries';
import { useCurrencyCardRank } from '#/records/money/rates/convertedTotals/viewCurrencies';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';
import { createBuildPatientBalanceQuery } from '../patientBalance/createBuildPatientBalanceQuery';
import { patientBalanceScope } from './patientBalanceScope';
import { usePatientCreditState } from './usePatientCreditState';
import { usePatientTransactionsFilters } from './usePatientTransactionsFilters';

/** What is owed, was paid and is left on the page of a patient, or of a treatment, as far as the member may know it. */
export const usePatientMoney = () => {
  const { context, state, clearFilters } = usePatientTransactionsFilters();
  const viewer = useTreatmentViewer();
  // The former amounts stay until the next are there.
  const scope = useDeferredValue(useMemo(() => patientBalanceScope(state, context), [state, context]));
  const build = useMemo(() => createBuildPatientBalanceQuery(scope, viewer), [scope, viewer]);
  const { data } = useLiveSuspenseQuery(build, 'patient:balance');
  const balances = useMemo(
    () =>
      data.map((row) => ({
        currency: row.currency,
        balance: { total: row.total_cost, paid: row.total_paid },
        period: { total: row.period_cost, paid: row.period_paid },
      })),
    [data],
  );
  const rankOf = useCurrencyCardRank();
  const { state: credit, isLoading } = usePatientCreditState(context, rankOf);
  // Part of the money would show as a debt, or as credit.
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
