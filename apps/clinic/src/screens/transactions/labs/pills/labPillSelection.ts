/*
 * Translates between the filters of the lab page and the flat list of values that its pills work
 * with. Each value carries a prefix for its kind, so that one list can hold services, doctors,
 * statuses and a currency. A press is judged by comparing the previous selection with the next: a
 * reset comes first, then a currency, then the lists.
 */
import { clearKeys, diffSelection, listOrNull, RESET_VALUE, valuesAfter } from '#/library/lists/selections';
import { LAB_PAYMENT_STATUSES } from '#/records/labs/labAccount/labWorkItemsFilters';
import { LAB_WORK_STATUS_ITEMS } from '#/records/labs/labWorkStatus';
import {
  currencyFromSelection,
  currencySelectionValues,
} from '#/screens/transactions/accounts/pills/currencySelection';
import {
  hasTabFilters,
  type LabPageState,
  type LabTab,
  TRANSACTIONS_TAB_FILTER_KEYS,
  WORK_ITEMS_TAB_FILTER_KEYS,
} from '../labPage';

export const SERVICE_PREFIX = 'svc.';
export const DOCTOR_PREFIX = 'doc.';
export const STATUS_PREFIX = 'status.';
export const PAYMENT_PREFIX = 'pay.';

/**
 * A filter that is null gives no values, and a null within a list is skipped.
 */
const withPrefix = (prefix: string, values: readonly (string | null)[] | null) =>
  (values ?? []).flatMap((value) => (value === null ? [] : prefix + value));

/** The values of the chosen pills of a tab. */
export const selectionFromLabState = (state: LabPageState, tab: LabTab): string[] => {
  // "Reset" is shown as chosen while the tab has no filter. Patients count as well, although they
  // add no value below.
  const reset = hasTabFilters(state, tab) ? [] : [RESET_VALUE];
  if (tab === 'transactions') {
    return [...reset, ...withPrefix(SERVICE_PREFIX, state.xServices), ...currencySelectionValues(state.xCur)];
  }
  return [
    ...reset,
    ...withPrefix(SERVICE_PREFIX, state.wServices),
    ...withPrefix(DOCTOR_PREFIX, state.wDoctors),
    ...withPrefix(STATUS_PREFIX, state.wStatus),
    ...withPrefix(PAYMENT_PREFIX, state.wPay),
    ...currencySelectionValues(state.wCur),
  ];
};

/** Turns a changed selection of pills into a change of the address. */
export const labPatchFromSelection = (
  tab: LabTab,
  previous: readonly string[],
  next: readonly string[],
): Partial<LabPageState> => {
  const isWork = tab === 'work-items';
  const { added, removed } = diffSelection(previous, next);
  // Only a newly added reset clears the filters. It may also be in "next" because it was shown
  // before, and then it means nothing.
  if (added.includes(RESET_VALUE)) {
    return clearKeys(isWork ? WORK_ITEMS_TAB_FILTER_KEYS : TRANSACTIONS_TAB_FILTER_KEYS);
  }
  const currency = currencyFromSelection(added, removed);
  // Undefined means that the currency was not touched, while null stands for all currencies and is
  // a change. Returning here leaves the lists out of the patch: adding "cur.EUR" gives just {
  // wCur: 'EUR' }.
  if (currency !== undefined) return isWork ? { wCur: currency } : { xCur: currency };
  // An empty list becomes null, the value of a filter that is not set.
  const services = listOrNull(valuesAfter(SERVICE_PREFIX, next));
  if (!isWork) return { xServices: services };
  // The statuses are filtered from the full lists, so their order doesn't depend on the presses:
  // "overpaid" then "unpaid" is stored as unpaid, overpaid. Patients and dates are not in the
  // patch and keep their values.
  return {
    wServices: services,
    wDoctors: listOrNull(valuesAfter(DOCTOR_PREFIX, next)),
    wStatus: listOrNull(
      LAB_WORK_STATUS_ITEMS.map(({ key }) => key).filter((status) => next.includes(STATUS_PREFIX + status)),
    ),
    wPay: listOrNull(LAB_PAYMENT_STATUSES.filter((status) => next.includes(PAYMENT_PREFIX + status))),
  };
};
