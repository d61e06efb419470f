/*
 * Builds the currency lists that pickers offer, with names in the user's locale. Codes go through
 * the formatters to become options, which can be narrowed for a record, extended by a selected
 * currency, and turned into picker items. The hooks memoise their results on the identity of their
 * input, so an unchanged list stays the same object across renders.
 */
import { isLegacySyrianPound } from '@quorvelane/domain/currencies';
import {
  currencyLongName,
  currencyNamesFor,
  currencyNarrowNamesFor,
  currencySymbol,
} from '@quorvelane/domain/currencyNames';
import { ALL_CURRENCIES } from '@quorvelane/domain/enabledCurrencies';
import { allowsOldSypFor } from '@quorvelane/domain/syrianPounds';
import { useMemo } from 'react';
import { useEnabledCurrencies } from '#/library/locale/clinicCurrencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { ComboboxItem } from '../pickers/comboboxItem';

/** A currency in a picker: `label` is for lists, `narrowLabel` for little room. */
export type CurrencyOption = { value: string; label: string; narrowLabel: string };

/**
 * Stands for the empty choice in a picker, whose items are told apart by key;
 * `currencyForSelectedKey` turns it back into an empty code.
 */
export const NO_CURRENCY_KEY = '__no_currency__';
export const NO_CURRENCY_LABEL = 'بدون عملة';
export const NO_CURRENCY_NARROW_LABEL = 'بدون';

type Nameless = Pick<CurrencyOption, 'value'> & Partial<CurrencyOption>;

/** The names of currencies, with the marks that tell the two Syrian pounds apart here. */
export const useCurrencyFormatters = () => {
  const { locale, sypDisambiguation: mode, listFormatterOf } = useLocale();
  return useMemo(() => {
    const currencyNames = currencyNamesFor(mode);
    const formatCurrency = (code: string) => currencyLongName(code, locale, mode);
    // A code without a short name gets its long one.
    const formatCurrencyNarrow = (code: string) => currencyNarrowNamesFor(mode)[code] ?? formatCurrency(code);
    // Returns a function, so the `Intl` object is made only when one is asked for, and anew on
    // each call.
    const namesIn = (style: 'narrow' | 'long') => () => new Intl.DisplayNames(locale, { type: 'currency', style });
    return {
      formatCurrency,
      formatCurrencyNarrow,
      currencyNames,
      currencyLabel: (code: string) => currencyNames[code] ?? currencySymbol(code, locale, mode),
      listFormatter: () => listFormatterOf('conjunction'),
      /** Make the locale's own names, which don't tell the two Syrian pounds apart. */
      narrowFormatter: namesIn('narrow'),
      formatter: namesIn('long'),
      getNarrowOptionLabel: (option: Nameless) =>
        option.narrowLabel || formatCurrencyNarrow(option.value) || option.value,
      // Unlike in the narrow label, the formatted name goes before the option's own `label`.
      gtOptionLabel: (option: Nameless) => formatCurrency(option.value) || option.label || option.value,
    };
  }, [locale, mode, listFormatterOf]);
};

/**
 * Pass a list that keeps its identity: an array literal in the call would be new on every render
 * and rebuild the options each time.
 */
export const useCurrencyOptionsFor = (codes: readonly string[]): CurrencyOption[] => {
  const { gtOptionLabel, getNarrowOptionLabel } = useCurrencyFormatters();
  return useMemo(
    () =>
      codes.map((value) => ({
        value,
        label: gtOptionLabel({ value }),
        narrowLabel: getNarrowOptionLabel({ value }),
      })),
    [codes, gtOptionLabel, getNarrowOptionLabel],
  );
};

export const useDefaultCurrencyOptions = () => useCurrencyOptionsFor(useEnabledCurrencies());
export const useAllCurrencyOptions = () => useCurrencyOptionsFor(ALL_CURRENCIES);

/** The clinic's currencies; the old Syrian pound only for a record that may be in it. */
export const useCurrencyOptionsForRecord = (record?: Parameters<typeof allowsOldSypFor>[0]) => {
  const options = useDefaultCurrencyOptions();
  // Reduced to its answer outside the memo, so a new record object with the same answer doesn't
  // rebuild the list.
  const allowsOld = allowsOldSypFor(record);
  return useMemo(
    () => (allowsOld ? options : options.filter(({ value }) => !isLegacySyrianPound(value))),
    [options, allowsOld],
  );
};

export const buildCurrencySelectItems = (options: readonly CurrencyOption[], clearable: boolean): ComboboxItem[] => [
  ...(clearable ? [{ key: NO_CURRENCY_KEY, textValue: NO_CURRENCY_LABEL, narrowLabel: NO_CURRENCY_NARROW_LABEL }] : []),
  ...options.map(({ value, label, narrowLabel }) => ({ key: value, textValue: label, narrowLabel })),
];

export const currencyForSelectedKey = (key: string) => (key === NO_CURRENCY_KEY ? '' : key);

/** The options, with the selected currency added if it is no longer offered. */
export const ensureSelectedCurrencyOption = (
  options: readonly CurrencyOption[],
  selected: string | null | undefined,
  fallback: readonly CurrencyOption[],
): readonly CurrencyOption[] => {
  // Returns the same list if nothing is selected or the currency is offered; otherwise the
  // currency goes at the end, or is left out if the fallback lacks it too.
  if (!selected || options.some(({ value }) => value === selected)) return options;
  const missing = fallback.find(({ value }) => value === selected);
  return missing ? [...options, missing] : options;
};
