/*
 * Translates between a tab's state and the flat list of chosen pill values, in both directions.
 * Going back, it compares the old list with the new one and treats the press as exactly one kind
 * of change: a reset, the toggle, a currency or a status, tested in that order.
 */
import { clearKeys, diffSelection, listOrNull, RESET_VALUE } from '#/library/lists/selections';
import { pillSelectionFromStatuses, statusesFromPillSelection } from '#/records/treatments/status/treatmentStatusPills';
import {
  currencyFromSelection,
  currencySelectionValues,
} from '#/screens/transactions/accounts/pills/currencySelection';
import {
  hasTabFilters,
  MEMBER_PAYMENT_STATUSES,
  type MemberPageState,
  type MemberTab,
  TRANSACTIONS_TAB_FILTER_KEYS,
  TREATMENTS_TAB_FILTER_KEYS,
} from '../memberPage';

export const PAYMENT_PREFIX = 'pay.';
/** Not a filter: bases the shares on the whole price, also on what patients have not paid yet. */
export const UNREALIZED_VALUE = 'unrealized';

/** The values of the chosen pills of a tab. */
export const selectionFromMemberState = (state: MemberPageState, tab: MemberTab): string[] => {
  const reset = hasTabFilters(state, tab) ? [] : [RESET_VALUE];
  if (tab === 'transactions') return [...reset, ...currencySelectionValues(state.xCur)];
  return [
    ...reset,
    ...pillSelectionFromStatuses(state.tStatus),
    ...(state.tPay ?? []).map((status) => PAYMENT_PREFIX + status),
    ...(state.unrealized ? [UNREALIZED_VALUE] : []),
    ...currencySelectionValues(state.tCur),
  ];
};

/** Turns a changed selection of pills into a change of the address. */
export const memberPatchFromSelection = (
  tab: MemberTab,
  previous: readonly string[],
  next: readonly string[],
): Partial<MemberPageState> => {
  const isTreatments = tab === 'treatments';
  const { added, removed } = diffSelection(previous, next);
  // Looks at what was added, not at `next`: while nothing is filtered, "reset" is already chosen
  // and stays in the list when another pill is pressed.
  if (added.includes(RESET_VALUE)) {
    return clearKeys(isTreatments ? TREATMENTS_TAB_FILTER_KEYS : TRANSACTIONS_TAB_FILTER_KEYS);
  }
  // True when the toggle was just added, false when it was removed.
  if ([...added, ...removed].includes(UNREALIZED_VALUE)) return { unrealized: added.includes(UNREALIZED_VALUE) };
  // Undefined means that no currency pill changed, whereas null is a real result: pressing
  // "cur.USD" off gives `xCur: null`.
  const currency = currencyFromSelection(added, removed);
  if (currency !== undefined) return isTreatments ? { tCur: currency } : { xCur: currency };
  if (!isTreatments) return {};
  // Both groups are read from the whole new selection, so a press in one repeats the other's
  // filter unchanged.
  return {
    tStatus: statusesFromPillSelection(next),
    tPay: listOrNull(MEMBER_PAYMENT_STATUSES.filter((status) => next.includes(PAYMENT_PREFIX + status))),
  };
};
