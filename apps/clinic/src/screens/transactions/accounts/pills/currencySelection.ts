import { Constants } from '@quorvelane/domain/enums';

export const CURRENCY_PREFIX = 'cur.';
export const ALL_CURRENCIES_VALUE = `${CURRENCY_PREFIX}all`;

export const currencySelectionValues = (currency: string | null) => [
  currency ? CURRENCY_PREFIX + currency : ALL_CURRENCIES_VALUE,
];

/** The currency that a change of the pills chose, or null for all; undefined when the change was about other pills. */
export const currencyFromSelection = (added: readonly string[], removed: readonly string[]) => {
  const isChosen = added.some((value) => value.startsWith(CURRENCY_PREFIX));
  const isLetGo = removed.some((value) => value.startsWith(CURRENCY_PREFIX) && value !== ALL_CURRENCIES_VALUE);
  if (!isChosen && !isLetGo) return undefined;
  return Constants.public.Enums.Currency.find((code) => added.includes(CURRENCY_PREFIX + code)) ?? null;
};
