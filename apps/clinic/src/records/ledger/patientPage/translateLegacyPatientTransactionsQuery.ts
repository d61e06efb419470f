import type { RouteParams } from '#/library/lists/urlState/pickOwnParams';

/**
 * The parameters of old links, which people may have saved, with their present names; null for filters that no longer
 * exist.
 */
const currentKeys: Readonly<Record<string, string | null>> = {
  transactionType: 'xType',
  startDate: 'xFrom',
  endDate: 'xTo',
  treatmentStatus: 'xStatus',
  expenseCategory: 'xCategory',
  treatmentType: 'xServices',
  treatment: 'xTreatment',
  patient: null,
  beneficiary: null,
};

export const isLegacyPatientTransactionsKey = (key: string) => Object.hasOwn(currentKeys, key);

/** The parameters under their present names, or null when none is an old one. */
export const translateLegacyPatientTransactionsQuery = (query: RouteParams): Record<string, string> | null => {
  if (!Object.keys(query).some(isLegacyPatientTransactionsKey)) return null;
  const textOf = (key: string) => {
    const value = query[key];
    return typeof value === 'object' ? value[0] : value;
  };
  return Object.fromEntries(
    Object.keys(query).flatMap((key): [string, string][] => {
      const text = textOf(key);
      const current = isLegacyPatientTransactionsKey(key) ? currentKeys[key] : key;
      const isOverruled = current !== key && current && textOf(current) !== undefined;
      return text === undefined || !current || isOverruled ? [] : [[current, text]];
    }),
  );
};
