/*
 * Translates between the parameters in the page's address and the `TransactionFilters` that the
 * list understands. Reading and writing treat a treatment's page alike: its treatment is fixed, so
 * the parameters about treatments are neither read nor written there. Both directions and the
 * check for active filters have to agree on that set of keys.
 */
import { listOrNull } from '#/library/lists/selections';
import { hasActiveFilters } from '#/library/lists/urlState/hasActiveFilters';
import {
  EMPTY_TRANSACTION_FILTERS,
  type TransactionFilterField,
  type TransactionFilters,
  withoutWalletFilters,
} from '../transactionFilters';
import type { PatientTransactionsUrlState } from './patientBalanceScope';
import { patientTransactionsParsers } from './patientPageParsers';

/** The patient, and on a treatment's page the treatment, whose transactions are shown. */
type PatientTransactionsContext = { patientId: string; treatmentId: string | null };
type Treatment = Pick<PatientTransactionsContext, 'treatmentId'>;
type FilterKey = keyof PatientTransactionsUrlState;

/**
 * Derived from the parsers, so a new parameter is included here by itself. It still has to be
 * added by hand to the two translations below.
 */
const KEYS = Object.keys(patientTransactionsParsers) as FilterKey[];
/** Not needed on a treatment's page, where the treatment is fixed. */
const KEYS_OF_TREATMENTS: readonly FilterKey[] = ['xStatus', 'xServices', 'xTreatment'];

/**
 * On a treatment's page `xType`, `xFrom`, `xTo` and `xCategory` remain.
 */
export const patientTransactionsFilterKeys = ({ treatmentId }: Treatment) =>
  treatmentId ? KEYS.filter((key) => !KEYS_OF_TREATMENTS.includes(key)) : KEYS;

/** The page's parameters as `TransactionFilters`. */
export const patientTransactionsFilterState = (
  { xType, xFrom, xTo, xCategory, xStatus, xServices, xTreatment }: PatientTransactionsUrlState,
  { patientId, treatmentId }: PatientTransactionsContext,
): TransactionFilters =>
  withoutWalletFilters({
    ...EMPTY_TRANSACTION_FILTERS,
    transactionTypes: xType,
    startDate: xFrom,
    endDate: xTo,
    expenseCategoryIds: xCategory,
    patientProfileIds: [patientId],
    ...(treatmentId
      ? { treatmentId }
      : { treatmentStatuses: xStatus, treatmentTypeIds: xServices, treatmentId: xTreatment }),
  });

/** The parameters to write into the page's address for changed filters. */
export const patientTransactionsUrlPatch = (
  filters: TransactionFilters,
  { treatmentId }: Treatment,
): Partial<PatientTransactionsUrlState> => {
  // An empty selection is written as null, so that it means no filter, not a filter that nothing
  // matches.
  const ofList = {
    xType: listOrNull(filters.transactionTypes),
    xFrom: filters.startDate,
    xTo: filters.endDate,
    xCategory: listOrNull(filters.expenseCategoryIds),
  };
  // The other keys are left out, not set to null: null would ask to clear them, though this page
  // never showed them.
  if (treatmentId) return ofList;
  return {
    ...ofList,
    xStatus: listOrNull(filters.treatmentStatuses),
    xServices: listOrNull(filters.treatmentTypeIds),
    xTreatment: filters.treatmentId,
  };
};

/** The filters that the page doesn't offer. */
export const patientTransactionsHiddenFields = ({ treatmentId }: Treatment): readonly TransactionFilterField[] => [
  'patientProfileIds',
  'beneficiaryMemberIds',
  'walletKeys',
  ...(treatmentId ? (['treatmentId', 'treatmentTypeIds', 'treatmentStatuses'] as const) : []),
];

/**
 * Transfers are taken out first, because the list's filters drop them too. With `xType=transfer`
 * the rest is an empty list, which counts as no filter; otherwise the page would offer to clear a
 * filter that has no effect.
 */
export const hasPatientTransactionsFilters = (state: PatientTransactionsUrlState, treatment: Treatment) =>
  hasActiveFilters(
    Object.fromEntries(
      patientTransactionsFilterKeys(treatment).map((key) => [
        key,
        key === 'xType' ? state.xType?.filter((type) => type !== 'transfer') : state[key],
      ]),
    ),
  );
