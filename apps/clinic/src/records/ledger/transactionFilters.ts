/*
 * Translates between the filters of money lists and the flat list of strings that pills use as
 * their selection. `selectionFromState` turns the filters into prefixed values, and
 * `stateFromSelection` reads a changed selection back. Its result goes through
 * `applyTransactionFilterPatch`, where `normalize` drops filters that no longer fit together.
 * Hidden fields are passed along as a list, so their filters neither show up as pills nor get lost
 * when the pills change. The filters are never changed in place; a change gives a new object.
 */
import { clearKeys, diffSelection, listOrNull, RESET_VALUE, valuesAfter } from '#/library/lists/selections';
import { hasActiveFilters } from '#/library/lists/urlState/hasActiveFilters';
import type { TreatmentStatus } from '../treatments/status/treatmentStatus';
import { pillSelectionFromStatuses, statusesFromPillSelection } from '../treatments/status/treatmentStatusPills';

/**
 * The order matters: `stateFromSelection` filters this list, so chosen types come out in this
 * order, whichever pill was pressed first.
 */
export const TRANSACTION_TYPE_VALUES = ['expense', 'income', 'credit', 'balance', 'transfer'] as const;
export type TransactionType = (typeof TRANSACTION_TYPE_VALUES)[number];

export const TRANSACTION_TYPE_LABELS: Readonly<Record<TransactionType, string>> = {
  expense: 'النفقات',
  income: 'الدخل',
  credit: 'إيداعات الرصيد',
  balance: 'عمليات التصحيح',
  transfer: 'التحويلات بين المحافظ',
};

/** The filters of lists of money. Null and an empty list filter nothing. */
export type TransactionFilters = {
  transactionTypes: readonly TransactionType[] | null;
  beneficiaryMemberIds: readonly string[] | null;
  treatmentTypeIds: readonly string[] | null;
  patientProfileIds: readonly string[] | null;
  /**
   * Survives only while the selected patients stay the same; see `normalize`.
   */
  treatmentId: string | null;
  treatmentStatuses: readonly TreatmentStatus[] | null;
  /** A null in the list stands for expenses without a category. */
  expenseCategoryIds: readonly (string | null)[] | null;
  walletKeys: readonly string[] | null;
  /** The instants at which the first and the last day begin. The last day is included. */
  startDate: string | null;
  endDate: string | null;
};

export const EMPTY_TRANSACTION_FILTERS: TransactionFilters = {
  transactionTypes: null,
  beneficiaryMemberIds: null,
  treatmentTypeIds: null,
  patientProfileIds: null,
  treatmentId: null,
  treatmentStatuses: null,
  expenseCategoryIds: null,
  walletKeys: null,
  startDate: null,
  endDate: null,
};

/** The filters that screens can hide, each with the keys that it sets. */
export const FIELD_STATE_KEYS = {
  transactionTypes: ['transactionTypes'],
  dates: ['startDate', 'endDate'],
  treatmentStatuses: ['treatmentStatuses'],
  expenseCategoryIds: ['expenseCategoryIds'],
  treatmentTypeIds: ['treatmentTypeIds'],
  patientProfileIds: ['patientProfileIds'],
  treatmentId: ['treatmentId'],
  beneficiaryMemberIds: ['beneficiaryMemberIds'],
  walletKeys: ['walletKeys'],
} as const satisfies Record<string, readonly (keyof TransactionFilters)[]>;

export type TransactionFilterField = keyof typeof FIELD_STATE_KEYS;
/**
 * `Object.keys` is typed as plain strings, hence the cast.
 */
export const TRANSACTION_FILTER_FIELDS = Object.keys(FIELD_STATE_KEYS) as TransactionFilterField[];
type Fields = readonly TransactionFilterField[];

/**
 * The prefixes keep kinds of values apart in one flat list: the id "7" becomes "member.7" for a
 * member and "wallet.7" for a wallet.
 */
export const TYPE_PREFIX = 'type.';
export const CATEGORY_PREFIX = 'cat.';
/**
 * Pills are strings, so a null category needs a text of its own. It begins with the category
 * prefix, so it is read back along with the real ids.
 */
export const UNCATEGORIZED_VALUE = `${CATEGORY_PREFIX}__none__`;
export const MEMBER_PREFIX = 'member.';
export const WALLET_PREFIX = 'wallet.';

/** A type, or an item of a picker that carries it. */
type TypeChoice = TransactionType | { key: TransactionType };

/**
 * No choice means all types: null and an empty list make every flag true, while `['income']` makes
 * only `includeIncome` true.
 */
export const resolveTransactionTypeFilters = (types: readonly TypeChoice[] | null) => {
  const chosen = (types ?? []).map((type) => (typeof type === 'string' ? type : type.key));
  const has = (type: TransactionType) => chosen.length === 0 || chosen.includes(type);
  return {
    includeExpenses: has('expense'),
    includeIncome: has('income'),
    includeCredit: has('credit'),
    includeBalance: has('balance'),
    includeTransfer: has('transfer'),
  };
};

/**
 * The types that were chosen, by themselves or with a category: only expenses have one, and the filter "without a
 * category" must not find patients' payments. Null for all.
 */
export const chosenTypes = ({
  transactionTypes,
  expenseCategoryIds,
}: Pick<TransactionFilters, 'transactionTypes' | 'expenseCategoryIds'>): readonly TransactionType[] | null =>
  listOrNull(transactionTypes) ?? (expenseCategoryIds?.length ? ['expense'] : null);

/**
 * Also true when no type is chosen at all.
 */
const includesExpenses = ({ transactionTypes }: TransactionFilters) =>
  resolveTransactionTypeFilters(transactionTypes).includeExpenses;

/** The patient whose treatments can be chosen from; null unless exactly one patient is selected. */
export const singlePatientId = ({ patientProfileIds }: TransactionFilters) =>
  (patientProfileIds?.length === 1 && patientProfileIds[0]) || null;

/**
 * Categories need expenses among the types, and a treatment needs a single patient. With
 * `['income']` the category field disappears; with two patients the treatment field does.
 */
export const isFieldVisible = (field: TransactionFilterField, filters: TransactionFilters, hiddenFields: Fields = []) =>
  !hiddenFields.includes(field) &&
  (field !== 'expenseCategoryIds' || includesExpenses(filters)) &&
  (field !== 'treatmentId' || singlePatientId(filters) !== null);

/**
 * Maps fields to state keys: hiding `dates` leaves out both `startDate` and `endDate`.
 */
const keysWithout = (hiddenFields: Fields) =>
  TRANSACTION_FILTER_FIELDS.filter((field) => !hiddenFields.includes(field)).flatMap(
    (field): readonly (keyof TransactionFilters)[] => FIELD_STATE_KEYS[field],
  );

/**
 * Filters of hidden fields don't count, so a list that a screen narrows by itself doesn't look
 * filtered to the user.
 */
export const hasActiveTransactionFilters = (filters: TransactionFilters, hiddenFields: Fields = []) =>
  hasActiveFilters(Object.fromEntries(keysWithout(hiddenFields).map((key) => [key, filters[key]])));

/**
 * Filters of hidden fields keep their values.
 */
export const resetTransactionFilters = (
  filters: TransactionFilters,
  hiddenFields: Fields = [],
): TransactionFilters => ({ ...filters, ...clearKeys(keysWithout(hiddenFields)) });

/** For lists that show no wallets. */
export const withoutWalletFilters = (filters: TransactionFilters): TransactionFilters => ({
  ...filters,
  transactionTypes: listOrNull(filters.transactionTypes?.filter((type) => type !== 'transfer')),
  walletKeys: null,
});

/** Clears the categories when expenses are filtered out, and the treatment when its patient is no longer selected. */
const normalize = (before: TransactionFilters, filters: TransactionFilters): TransactionFilters => {
  const patients = filters.patientProfileIds ?? [];
  const former = before.patientProfileIds ?? [];
  // The order of the patients doesn't matter: going from `['a', 'b']` to `['b', 'a']` keeps the
  // treatment, but adding or exchanging a patient clears it.
  const hasSamePatients = patients.length === former.length && patients.every((id) => former.includes(id));
  return {
    ...filters,
    expenseCategoryIds:
      filters.expenseCategoryIds?.length && !includesExpenses(filters) ? null : filters.expenseCategoryIds,
    treatmentId: hasSamePatients ? filters.treatmentId : null,
  };
};

/**
 * The patients are compared with those before the patch. A patch that changes the patient and sets
 * a treatment at once therefore ends with no treatment; the treatment has to come in a later
 * patch.
 */
export const applyTransactionFilterPatch = (filters: TransactionFilters, patch: Partial<TransactionFilters>) =>
  normalize(filters, { ...filters, ...patch });

const categoryValue = (id: string | null) => (id === null ? UNCATEGORIZED_VALUE : CATEGORY_PREFIX + id);

/** The values of the selected pills. */
export const selectionFromState = (filters: TransactionFilters, hiddenFields: Fields = []): string[] => {
  // A hidden field and a null list both give no values.
  const valuesOf = <Item>(
    field: TransactionFilterField,
    items: readonly Item[] | null,
    toValue: (item: Item) => string,
  ) => (hiddenFields.includes(field) ? [] : (items ?? []).map(toValue));
  // The reset pill is selected while no shown filter is active. Dates, patients and treatments
  // have no values here but count as active, so they deselect it too.
  return [
    ...(hasActiveTransactionFilters(filters, hiddenFields) ? [] : [RESET_VALUE]),
    ...valuesOf('transactionTypes', filters.transactionTypes, (type) => TYPE_PREFIX + type),
    ...(hiddenFields.includes('treatmentStatuses') ? [] : pillSelectionFromStatuses(filters.treatmentStatuses)),
    ...(includesExpenses(filters) ? valuesOf('expenseCategoryIds', filters.expenseCategoryIds, categoryValue) : []),
    ...valuesOf('beneficiaryMemberIds', filters.beneficiaryMemberIds, (id) => MEMBER_PREFIX + id),
    ...valuesOf('walletKeys', filters.walletKeys, (key) => WALLET_PREFIX + key),
  ];
};

/** The filters after the selection of the pills changed. */
export const stateFromSelection = (
  filters: TransactionFilters,
  previous: readonly string[],
  next: readonly string[],
  hiddenFields: Fields = [],
): TransactionFilters => {
  // Only a newly pressed reset pill resets. While nothing is filtered it is already selected, so
  // pressing "income" can give both values in `next`, and the income filter must win.
  if (diffSelection(previous, next).added.includes(RESET_VALUE)) return resetTransactionFilters(filters, hiddenFields);
  // Built from the whole new selection, so a pill that was deselected clears its filter.
  // Categories are read only if expenses were included before the change. If this change filters
  // expenses out, as from `['expense']` to `['income']`, `normalize` clears the categories
  // afterwards.
  const chosen: Partial<TransactionFilters> = {
    transactionTypes: listOrNull(TRANSACTION_TYPE_VALUES.filter((type) => next.includes(TYPE_PREFIX + type))),
    treatmentStatuses: statusesFromPillSelection(next),
    ...(includesExpenses(filters) && {
      expenseCategoryIds: listOrNull(
        valuesAfter(CATEGORY_PREFIX, next).map((id) => (CATEGORY_PREFIX + id === UNCATEGORIZED_VALUE ? null : id)),
      ),
    }),
    beneficiaryMemberIds: listOrNull(valuesAfter(MEMBER_PREFIX, next)),
    walletKeys: listOrNull(valuesAfter(WALLET_PREFIX, next)),
  };
  // Hidden fields have no values in `next` and would be read as cleared, so they are left out and
  // keep their filters. This relies on each key of `chosen` being a field name as well.
  const shown = Object.entries(chosen).filter(([field]) => !hiddenFields.includes(field as TransactionFilterField));
  return applyTransactionFilterPatch(filters, Object.fromEntries(shown));
};

/**
 * Drops empty ids: `['', 'a']` becomes `['a']`.
 */
export const idsFromPicker = (ids: readonly string[] | null) => listOrNull(ids?.filter((id) => id !== ''));

type StoredList = string | null | undefined;
/**
 * A query may select just one of the columns. The parser then gets undefined for the other and has
 * to accept it.
 */
type AmountColumns = { other_currency_amounts?: StoredList; treatment_other_currency_amounts?: StoredList };

/** The amounts of a row in other currencies, which the database gives as texts. */
export const parseCurrencyAmounts = <Amounts>(row: AmountColumns, parseJsonArray: (text: StoredList) => Amounts) => ({
  other_currency_amounts: parseJsonArray(row.other_currency_amounts),
  treatment_other_currency_amounts: parseJsonArray(row.treatment_other_currency_amounts),
});
