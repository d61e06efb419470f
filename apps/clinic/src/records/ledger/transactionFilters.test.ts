/*
 * Covers the rules by which the filters of the ledger depend on each other and are turned into
 * pills and back. Most cases start from the empty filters and name only what differs. The last
 * test leaves the pills and checks how chosen days are stored as instants and read back.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { datePatch, dateRangeFromState } from '#/library/lists/dateRangeFilters';
import { Temporal } from '#/utils/plainDates';
import {
  applyTransactionFilterPatch,
  EMPTY_TRANSACTION_FILTERS,
  isFieldVisible,
  resolveTransactionTypeFilters,
  selectionFromState,
  stateFromSelection,
  type TransactionFilterField,
  type TransactionFilters,
  withoutWalletFilters,
} from './transactionFilters';

// Undoes the mocked time zone, which would otherwise remain for later tests.
afterEach(() => vi.restoreAllMocks());

const filtersOf = (changed: Partial<TransactionFilters>) => ({ ...EMPTY_TRANSACTION_FILTERS, ...changed });

it('treats no types as all types', () => {
  const all = resolveTransactionTypeFilters(null);
  expect(Object.values(all)).toEqual([true, true, true, true, true]);
  expect(resolveTransactionTypeFilters([])).toEqual(all);
  expect(resolveTransactionTypeFilters([{ key: 'income' }])).toEqual({
    includeExpenses: false,
    includeIncome: true,
    includeCredit: false,
    includeBalance: false,
    includeTransfer: false,
  });
});

// Each case has the filters before, the patch and the expected part of the result. Categories go
// when the types become income alone, but stay when the types are cleared. The treatment goes when
// a second patient is added or the patient is replaced, and stays when the patches leave the
// patients as they were.
it.each<[Partial<TransactionFilters>, Partial<TransactionFilters>, Partial<TransactionFilters>]>([
  [{ expenseCategoryIds: [null] }, { transactionTypes: ['income'] }, { expenseCategoryIds: null }],
  [{ expenseCategoryIds: [null] }, { transactionTypes: null }, { expenseCategoryIds: [null] }],
  [{ patientProfileIds: ['A'], treatmentId: 'T' }, { patientProfileIds: ['A', 'B'] }, { treatmentId: null }],
  [{ patientProfileIds: ['A'], treatmentId: 'T' }, { patientProfileIds: ['B'] }, { treatmentId: null }],
  [{ patientProfileIds: ['A'], treatmentId: 'T' }, { patientProfileIds: ['A'] }, { treatmentId: 'T' }],
  [{ treatmentId: 'T' }, { patientProfileIds: [] }, { treatmentId: 'T' }],
])('clears dependent filters of %o when it is changed by %o', (before, patch, expected) => {
  expect(applyTransactionFilterPatch(filtersOf(before), patch)).toMatchObject(expected);
});

// Each case has the filters, the hidden fields and the pills. A patient filter has no pill, yet it
// keeps `reset` from being selected unless its field is hidden. The last case shows that the pills
// have their own order, whatever the order of the filters, and that a null category becomes
// `cat.__none__`.
it.each<[Partial<TransactionFilters>, TransactionFilterField[], string[]]>([
  [{}, [], ['reset']],
  [{ patientProfileIds: ['A'] }, [], []],
  [{ patientProfileIds: ['A'] }, ['patientProfileIds'], ['reset']],
  [{ transactionTypes: ['income'], expenseCategoryIds: [null] }, [], ['type.income']],
  [
    {
      walletKeys: ['default:USD'],
      beneficiaryMemberIds: ['m'],
      expenseCategoryIds: [null, 'c'],
      treatmentStatuses: ['done'],
    },
    [],
    ['status.done', 'cat.__none__', 'cat.c', 'member.m', 'wallet.default:USD'],
  ],
])('turns the filters %o, with %o hidden, into the pills %o', (filters, hidden, pills) => {
  expect(selectionFromState(filtersOf(filters), hidden)).toEqual(pills);
});

/**
 * `add` and `remove` are values of pills, as a press would select or deselect them.
 */
type Press = { was: Partial<TransactionFilters>; add?: string; remove?: string; hidden?: TransactionFilterField[] };
it.each<[string, Press, Partial<TransactionFilters>]>([
  [
    'clears what is shown, and only that',
    { was: { transactionTypes: ['income'], walletKeys: ['w'] }, add: 'reset', hidden: ['walletKeys'] },
    { walletKeys: ['w'] },
  ],
  [
    'keeps the types in their order',
    { was: { transactionTypes: ['income'] }, add: 'type.expense' },
    { transactionTypes: ['expense', 'income'] },
  ],
  ['removes the filter with its last type', { was: { transactionTypes: ['income'] }, remove: 'type.income' }, {}],
  ['selects a default wallet', { was: {}, add: 'wallet.default:SYP' }, { walletKeys: ['default:SYP'] }],
  ['selects expenses without a category', { was: {}, add: 'cat.__none__' }, { expenseCategoryIds: [null] }],
  [
    'ignores categories while they are hidden',
    { was: { transactionTypes: ['income'] }, add: 'cat.c' },
    { transactionTypes: ['income'] },
  ],
  [
    'keeps the filters that are not pills',
    { was: { treatmentTypeIds: ['s'], startDate: 'x' }, add: 'status.done' },
    { treatmentTypeIds: ['s'], startDate: 'x', treatmentStatuses: ['done'] },
  ],
])('a press on a pill %s', (_, { was, add, remove, hidden }, expected) => {
  const filters = filtersOf(was);
  const previous = selectionFromState(filters, hidden);
  // The added pill comes last, and `reset` stays in the list if it was selected. With empty
  // filters, adding a wallet gives `reset, wallet.default:SYP`, so only a comparison with
  // `previous` shows that `reset` wasn't what was pressed.
  const next = [...previous.filter((value) => value !== remove), ...(add ? [add] : [])];
  expect(stateFromSelection(filters, previous, next, hidden)).toEqual(filtersOf(expected));
});

it('offers a treatment only of a single patient, and categories only for expenses', () => {
  const filters = filtersOf({ patientProfileIds: ['A'], transactionTypes: ['income'] });
  expect(isFieldVisible('treatmentId', filters)).toBe(true);
  expect(isFieldVisible('treatmentId', filtersOf({ patientProfileIds: ['A', 'B'] }))).toBe(false);
  // The same filters allow a treatment but no categories, because their only type is income.
  expect(isFieldVisible('expenseCategoryIds', filters)).toBe(false);
  expect(isFieldVisible('dates', filters, ['dates'])).toBe(false);
});

it('removes all filters by wallet', () => {
  // The type `transfer` counts as a filter by wallet here, so it has to go together with the
  // wallet keys.
  const filters = filtersOf({ transactionTypes: ['transfer'], walletKeys: ['w'] });
  expect(withoutWalletFilters(filters)).toEqual(EMPTY_TRANSACTION_FILTERS);
});

it('stores days as the instants at which they begin in the local time zone', () => {
  // Fixes the zone so that the expected instants don't depend on the machine. Damascus is three
  // hours ahead of UTC, so March 1 begins there at 21:00 UTC on February 28.
  vi.spyOn(Temporal.Now, 'timeZoneId').mockReturnValue('Asia/Damascus');
  const day = Temporal.PlainDate.from('2025-03-01');
  const patch = datePatch({ start: day, end: day });
  // Both ends are the same instant for a single day: the end is stored as the beginning of the
  // last day, not as its end.
  expect(patch).toEqual({ startDate: '2025-02-28T21:00:00.000Z', endDate: '2025-02-28T21:00:00.000Z' });
  expect(dateRangeFromState(filtersOf(patch))?.end.toString()).toBe('2025-03-01');
  // A start without an end makes no range.
  expect(dateRangeFromState(filtersOf({ startDate: patch.startDate }))).toBeNull();
  expect(datePatch(null)).toEqual({ startDate: null, endDate: null });
});
