/*
 * Defines what the address of a lab's account holds and derives the filters of its tabs from it.
 * Both tabs keep their filters in one state, so each has a list of its keys and a function that
 * picks them out under plain names. `labBalanceScope` joins these for the balance and tells an
 * unfiltered tab from a filtered one.
 */
import { Constants } from '@quorvelane/domain/enums';
import { areKeysEmpty } from '#/library/lists/selections';
import {
  createEnumArrayParser,
  createEnumParser,
  createListParser,
  parseAsDateOnly,
  parseAsListedName,
  parseAsNullableUUIDArray,
} from '#/library/lists/urlState/parsers';
import type { UrlValues } from '#/library/lists/urlState/UrlParser';
import { LAB_PAYMENT_STATUSES, type LabWorkItemsFilters } from '#/records/labs/labAccount/labWorkItemsFilters';
import type { DayRange } from '#/utils/dayRange';

/**
 * The allowed values come from the domain's enums, so the address accepts just the currencies and
 * statuses listed there.
 */
const { Currency: CURRENCIES, lab_work_item_status: labWorkStatuses } = Constants.public.Enums;

/**
 * These texts are also the last part of the routes to the tabs, so the two must change together.
 */
export const LAB_TABS = ['work-items', 'transactions'] as const;
export type LabTab = (typeof LAB_TABS)[number];
export const DEFAULT_LAB_TAB: LabTab = 'transactions';

/** The filters in the address of a lab's account: those of the work begin with "w", those of the payments with "x". */
export const labPageParsers = {
  wPatients: parseAsNullableUUIDArray,
  wServices: createListParser(parseAsListedName),
  wDoctors: parseAsNullableUUIDArray,
  wStatus: createEnumArrayParser(labWorkStatuses),
  wPay: createEnumArrayParser(LAB_PAYMENT_STATUSES),
  wFrom: parseAsDateOnly,
  wTo: parseAsDateOnly,
  wCur: createEnumParser(CURRENCIES),
  xPatients: parseAsNullableUUIDArray,
  xServices: createListParser(parseAsListedName),
  xFrom: parseAsDateOnly,
  xTo: parseAsDateOnly,
  xCur: createEnumParser(CURRENCIES),
};
export type LabPageState = UrlValues<typeof labPageParsers>;

/**
 * Kept by hand beside the parsers. A filter missing here would go unnoticed by `hasTabFilters`,
 * and the balance would ignore it when it is the only one set.
 */
export const WORK_ITEMS_TAB_FILTER_KEYS = [
  'wPatients',
  'wServices',
  'wDoctors',
  'wStatus',
  'wPay',
  'wFrom',
  'wTo',
  'wCur',
] as const;
export const TRANSACTIONS_TAB_FILTER_KEYS = ['xPatients', 'xServices', 'xFrom', 'xTo', 'xCur'] as const;

/**
 * `dates` is an object even if both ends are null, so whether anything is filtered is asked of the
 * state and not of this result.
 */
export const workItemsTabFilters = (state: LabPageState): LabWorkItemsFilters => ({
  patientIds: state.wPatients,
  services: state.wServices,
  doctorIds: state.wDoctors,
  statuses: state.wStatus,
  paymentStatuses: state.wPay,
  dates: { from: state.wFrom, to: state.wTo },
  currency: state.wCur,
});

export const transactionsTabFilters = (state: LabPageState) => ({
  patientIds: state.xPatients,
  services: state.xServices,
  dates: { from: state.xFrom, to: state.xTo } as DayRange,
  currency: state.xCur,
});
/**
 * All parts are optional, so a caller can filter by one thing alone. `treatmentId` has no key in
 * the address and is never set by `transactionsTabFilters`.
 */
export type LabTransactionsFilters = Partial<ReturnType<typeof transactionsTabFilters>> & {
  treatmentId?: string | null;
};

/**
 * Looks at one tab's keys only: with just `xCur` set, the payments are filtered and the work
 * isn't.
 */
export const hasTabFilters = (state: LabPageState, tab: LabTab) =>
  !areKeysEmpty(state, tab === 'work-items' ? WORK_ITEMS_TAB_FILTER_KEYS : TRANSACTIONS_TAB_FILTER_KEYS);

/** The filters of the balance above a tab; null for the whole account. */
export type LabBalanceScope =
  { tab: 'work-items'; filters: LabWorkItemsFilters } | { tab: 'transactions'; filters: LabTransactionsFilters } | null;
/**
 * Null isn't the same as empty filters. For null the balance query counts all the lab's work, but
 * for payments without dates only work for which something was paid, so passing empty filters
 * would drop unpaid work from the whole account.
 */
export const labBalanceScope = (state: LabPageState, tab: LabTab): LabBalanceScope => {
  if (!hasTabFilters(state, tab)) return null;
  return tab === 'work-items'
    ? { tab, filters: workItemsTabFilters(state) }
    : { tab, filters: transactionsTabFilters(state) };
};
