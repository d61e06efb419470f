/*
 * Translates between the filters of the ledger and the query of its address. One table gives each
 * filter its parser, the other its name in the address, and both must cover every field of
 * `TransactionFilters`, or the code doesn't compile. The renaming made from the second table is
 * applied to the parsers as well as to the values, so the two meet under the same keys.
 */
import { createUrlKeys } from '#/library/lists/urlState/createUrlKeys';
import {
  createEnumArrayParser,
  createListParser,
  parseAsNullableUUIDArray,
  parseAsString,
  parseAsUUID,
  parseDateOnlyStringAsDateISOString,
} from '#/library/lists/urlState/parsers';
import type { UrlParser } from '#/library/lists/urlState/UrlParser';
import { TRANSACTION_TYPE_VALUES, type TransactionFilters } from '#/records/ledger/transactionFilters';
import { TREATMENT_STATUS_VALUES } from '#/records/treatments/status/treatmentStatus';

type Field = keyof TransactionFilters;

const parseAsUUIDArray = createListParser(parseAsUUID);

/**
 * Wallet keys are read as plain strings because some, such as `default:USD`, aren't UUIDs. The
 * expense categories may hold null within their list, written as `__empty__`.
 */
const transactionFiltersParsers: { readonly [Key in Field]: UrlParser<NonNullable<TransactionFilters[Key]>> } = {
  transactionTypes: createEnumArrayParser(TRANSACTION_TYPE_VALUES),
  beneficiaryMemberIds: parseAsUUIDArray,
  treatmentTypeIds: parseAsUUIDArray,
  patientProfileIds: parseAsUUIDArray,
  treatmentId: parseAsUUID,
  treatmentStatuses: createEnumArrayParser(TREATMENT_STATUS_VALUES),
  expenseCategoryIds: parseAsNullableUUIDArray,
  walletKeys: createListParser(parseAsString),
  startDate: parseDateOnlyStringAsDateISOString,
  endDate: parseDateOnlyStringAsDateISOString,
};

/** What the fields are called in the address. */
const ALL_TRANSACTIONS_FILTER_URL_KEYS = {
  transactionTypes: 'transactionType',
  beneficiaryMemberIds: 'beneficiary',
  treatmentTypeIds: 'treatmentType',
  patientProfileIds: 'patient',
  treatmentId: 'treatment',
  treatmentStatuses: 'treatmentStatus',
  expenseCategoryIds: 'expenseCategory',
  walletKeys: 'wallet',
  startDate: 'startDate',
  endDate: 'endDate',
} as const satisfies Record<Field, string>;

const { toUrl, fromUrl } = createUrlKeys(ALL_TRANSACTIONS_FILTER_URL_KEYS);

/** The filters as the address holds them. */
export const allTransactionsFiltersParsersByUrlKey = toUrl(transactionFiltersParsers);
/**
 * Renames keys and leaves the values to the parsers: a `treatmentId` comes out under `treatment`,
 * not yet as text.
 */
export const transactionFiltersToUrl = toUrl<TransactionFilters>;
export const transactionFiltersFromUrl = fromUrl<TransactionFilters>;
