/*
 * Defines the state that a member's account keeps in its address and translates it for the
 * queries. The parsers fix the keys and value types; two lists of keys divide the filters between
 * the tabs, and one function per tab turns its short keys into named filters. The balance scope
 * builds on these and decides whether a tab shows the whole account or a filtered part of it.
 */
import { Constants } from '@quorvelane/domain/enums';
import { areKeysEmpty } from '#/library/lists/selections';
import {
  createEnumArrayParser,
  createEnumParser,
  parseAsBoolean,
  parseAsDateOnly,
  parseAsNullableUUIDArray,
} from '#/library/lists/urlState/parsers';
import type { UrlValues } from '#/library/lists/urlState/UrlParser';
import { TREATMENT_STATUS_VALUES } from '#/records/treatments/status/treatmentStatus';
import type { DayRange } from '#/utils/dayRange';

const CURRENCIES = Constants.public.Enums.Currency;

export const MEMBER_TABS = ['treatments', 'transactions'] as const;
export type MemberTab = (typeof MEMBER_TABS)[number];
export const DEFAULT_MEMBER_TAB: MemberTab = 'transactions';

export const MEMBER_PAYMENT_STATUSES = ['unpaid', 'partially-paid', 'fully-paid', 'overpaid'] as const;
export type MemberPaymentStatus = (typeof MEMBER_PAYMENT_STATUSES)[number];

/**
 * The filters in the address of a member's account: those of the treatments begin with "t", those of the payouts with
 * "x".
 */
export const memberPageParsers = {
  /** Not a filter: whether shares are calculated from the whole price, also from what the patient has not paid yet. */
  unrealized: parseAsBoolean,
  tPatients: parseAsNullableUUIDArray,
  tTypes: parseAsNullableUUIDArray,
  tStatus: createEnumArrayParser(TREATMENT_STATUS_VALUES),
  tPay: createEnumArrayParser(MEMBER_PAYMENT_STATUSES),
  tFrom: parseAsDateOnly,
  tTo: parseAsDateOnly,
  tCur: createEnumParser(CURRENCIES),
  xPatients: parseAsNullableUUIDArray,
  xTypes: parseAsNullableUUIDArray,
  xFrom: parseAsDateOnly,
  xTo: parseAsDateOnly,
  xCur: createEnumParser(CURRENCIES),
};
export type MemberPageState = UrlValues<typeof memberPageParsers>;

/**
 * A new filter must be added to its list as well as to the parsers, or it will not count as set.
 * `unrealized` belongs to neither list, so switching it does not turn the whole account into a
 * filtered one.
 */
export const TREATMENTS_TAB_FILTER_KEYS = ['tPatients', 'tTypes', 'tStatus', 'tPay', 'tFrom', 'tTo', 'tCur'] as const;
export const TRANSACTIONS_TAB_FILTER_KEYS = ['xPatients', 'xTypes', 'xFrom', 'xTo', 'xCur'] as const;

/**
 * Either end of `dates` may be null, which leaves the period open on that side.
 */
export const treatmentsTabFilters = (state: MemberPageState) => ({
  patientIds: state.tPatients,
  treatmentTypeIds: state.tTypes,
  statuses: state.tStatus,
  paymentStatuses: state.tPay,
  dates: { from: state.tFrom, to: state.tTo } as DayRange,
  currency: state.tCur,
});
export type MemberTreatmentsFilters = ReturnType<typeof treatmentsTabFilters>;

export const transactionsTabFilters = (state: MemberPageState) => ({
  patientIds: state.xPatients,
  treatmentTypeIds: state.xTypes,
  dates: { from: state.xFrom, to: state.xTo } as DayRange,
  currency: state.xCur,
});
/**
 * `currency` may be missing as well as null here; the balance query treats both as no limit.
 */
export type MemberTransactionsFilters = Omit<ReturnType<typeof transactionsTabFilters>, 'currency'> & {
  currency?: MemberPageState['xCur'];
};

export const hasTabFilters = (state: MemberPageState, tab: MemberTab) =>
  !areKeysEmpty(state, tab === 'treatments' ? TREATMENTS_TAB_FILTER_KEYS : TRANSACTIONS_TAB_FILTER_KEYS);

/** The filters of the balance above a tab; null for the whole account. */
export type MemberBalanceScope =
  | { tab: 'treatments'; filters: MemberTreatmentsFilters }
  | { tab: 'transactions'; filters: MemberTransactionsFilters }
  | null;
/**
 * An unfiltered tab must give null and not a scope with empty filters. The balance query reads a
 * payout scope without dates as only those treatments for which something was paid out, and a
 * treatment scope leaves out payouts for other treatments, so either would change the totals.
 */
export const memberBalanceScope = (state: MemberPageState, tab: MemberTab): MemberBalanceScope => {
  if (!hasTabFilters(state, tab)) return null;
  return tab === 'treatments'
    ? { tab, filters: treatmentsTabFilters(state) }
    : { tab, filters: transactionsTabFilters(state) };
};
