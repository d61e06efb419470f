import { useValue } from '@legendapp/state/react';
import { useState } from 'react';
import { useDerivedValue } from '#/components/forms/fieldKit/useDerivedValue';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { userSetting$ } from '#/library/storage/userSetting';

/** The patient, lab or member to whom the list of payables belongs. */
type Target = { kind: 'patient' | 'lab' | 'member'; id: string };

export const quickPaymentCurrencyFilter$ = userSetting$<{ byKey: Record<string, boolean> }>(
  'quickPayment.showOnlySelectedCurrency.v1',
  { byKey: {} },
);

export const quickPaymentCurrencyFilterKey = ({ kind, id }: Target, currency: string) => `${kind}:${id}:${currency}`;

export type CurrencyFilterOptions = { target: Target | null; defaultValue: boolean };

/** Whether only payables in the payment's currency are shown; remembered for each target and currency. */
export const useRememberedCurrencyFilter = ({
  target,
  currency,
  defaultValue,
}: CurrencyFilterOptions & { currency: string }) => {
  const key = target && quickPaymentCurrencyFilterKey(target, currency);
  const [local, setLocal] = useState<boolean>();
  const remembered = useValue(() => (key ? quickPaymentCurrencyFilter$.byKey[key]?.get() : undefined));
  const setChecked = (isChecked: boolean) =>
    key ? quickPaymentCurrencyFilter$.byKey[key]?.set(isChecked) : setLocal(isChecked);
  return [(key ? remembered : local) ?? defaultValue, setChecked] as const;
};

/**
 * `useRememberedCurrencyFilter` for a form's footer. It also writes the choice into the form, as
 * `showOnlySelectedCurrency`.
 */
export const useQuickPaymentCurrencyFilterField = (options: CurrencyFilterOptions) => {
  const currency = useFormValue<string>('currency') ?? '';
  const [checked, onToggle] = useRememberedCurrencyFilter({ ...options, currency });
  useDerivedValue('showOnlySelectedCurrency', checked);
  return { checked, onToggle };
};
