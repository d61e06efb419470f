/*
 * Checks the way from address to filters and back. Each case gives the texts of an address, the
 * filters they should set on top of the empty ones, and the texts written from those filters.
 * Values that a parser refuses are dropped, so the written address can be shorter than the one
 * read.
 */
import { expect, it } from 'vitest';
import { readUrlValues, writeUrlValues } from '#/library/lists/urlState/urlValues';
import { EMPTY_TRANSACTION_FILTERS, type TransactionFilters } from '#/records/ledger/transactionFilters';
import {
  allTransactionsFiltersParsersByUrlKey,
  transactionFiltersFromUrl,
  transactionFiltersToUrl,
} from './allTransactionsFiltersUrl';

const ID = '0a1b2c3d-0000-4000-8000-00000000000a';
/**
 * The month index 2 is March. The date is built in local time because a day in the address means
 * local midnight, so the test holds in any time zone.
 */
const midnight = new Date(2026, 2, 1).toISOString();

it.each<[Record<string, string>, Partial<TransactionFilters>, Record<string, string>]>([
  [{}, {}, {}],
  [{ transactionType: 'expense,gift' }, { transactionTypes: ['expense'] }, { transactionType: 'expense' }],
  [{ expenseCategory: '__empty__' }, { expenseCategoryIds: [null] }, { expenseCategory: '__empty__' }],
  [{ wallet: `default:USD,${ID}` }, { walletKeys: ['default:USD', ID] }, { wallet: `default:USD,${ID}` }],
  [
    { patient: ID.toUpperCase(), beneficiary: `x,${ID}`, treatment: ID, treatmentType: ID, treatmentStatus: 'done' },
    {
      patientProfileIds: [ID],
      beneficiaryMemberIds: [ID],
      treatmentId: ID,
      treatmentTypeIds: [ID],
      treatmentStatuses: ['done'],
    },
    { patient: ID, beneficiary: ID, treatment: ID, treatmentType: ID, treatmentStatus: 'done' },
  ],
  [{ startDate: '2026-03-01', endDate: 'today' }, { startDate: midnight }, { startDate: '2026-03-01' }],
])('reads the address %j as the filters %j', (address, narrowed, written) => {
  const filters = transactionFiltersFromUrl(readUrlValues(allTransactionsFiltersParsersByUrlKey, address));
  expect(filters).toEqual({ ...EMPTY_TRANSACTION_FILTERS, ...narrowed });
  const texts = writeUrlValues(allTransactionsFiltersParsersByUrlKey, transactionFiltersToUrl(filters));
  // The detour through JSON drops keys whose value is undefined. A null would stay and fail the
  // comparison.
  expect(JSON.parse(JSON.stringify(texts))).toEqual(written);
});
