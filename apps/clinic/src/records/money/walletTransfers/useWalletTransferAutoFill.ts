/*
 * Keeps two form amounts in step by comparing each render with what a ref remembers. Changed
 * currencies, amounts and rates each reach an effect; amount and rate changes become events for
 * nextTransferAutoFill, whose answer says which field to fill. The ref also holds the hook's own
 * writes, so that they are not taken for the user's typing. The effects run in the order in which
 * they are declared: outdated amounts are cleared first, then edits are followed, then a recorded
 * computed amount is adopted, and only then is the new rate applied.
 */
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { useForm } from 'react-final-form';
import { fillIn } from '#/components/forms/fieldKit/fillIn';
import { useOrganization } from '#/library/user/organizationContext';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';
import { isSameContent } from '#/utils/isSameContent';
import { type CurrencyRateState, IDLE_RATE } from '../rates/currencyRateState';
import { useClosestCurrencyRate } from '../rates/useClosestCurrencyRate';
import {
  computedTransferAmount,
  isUserOwned,
  nextTransferAutoFill,
  outdatedTransferAmount,
  type TransferAmountField,
  type TransferAutoFillEvent,
  type TransferAutoFillState,
  transferRateFor,
} from './nextTransferAutoFill';
import type { TransferValues } from './transferSides';

type Watched = {
  fromCurrency: string | undefined;
  toCurrency: string | undefined;
  paidAt: string | null;
  amount: AmountValue;
  toAmount: AmountValue;
};

const NOTHING_WRITTEN = { amount: null, toAmount: null };
const FIELDS = ['amount', 'toAmount'] as const;

const amountsOf = ({ amount, toAmount }: Pick<TransferValues, TransferAmountField>) => ({
  amount: readAmount(amount),
  toAmount: readAmount(toAmount),
});

/**
 * Keeps the two amounts of the surrounding transfer form in step, and returns the rate. There is none for a recorded
 * transfer whose amounts are not at that rate, as where somebody entered both.
 */
export const useWalletTransferAutoFill = ({
  fromCurrency,
  toCurrency,
  paidAt,
  ...typed
}: Watched): CurrencyRateState => {
  const form = useForm<TransferValues>();
  const { organizationId } = useOrganization();
  const rateState = useClosestCurrencyRate({ organizationId, fromCurrency, toCurrency, paidAt });
  const rate = 'rate' in rateState ? rateState.rate : null;
  // Memoized because the rate effect below depends on its identity: a new function on each render
  // would raise a rate change each time.
  const converter = useMemo(
    () => (fromCurrency && toCurrency && rate ? transferRateFor(fromCurrency, toCurrency, rate) : null),
    [fromCurrency, toCurrency, rate],
  );

  const values = amountsOf(typed);
  // `written` holds what this hook put into the fields, and `seen` the amounts already dealt with.
  // A ref, because updating it must not cause a render.
  const memory = useRef<Omit<TransferAutoFillState, 'values'> & { seen: TransferAutoFillState['values'] }>({
    written: NOTHING_WRITTEN,
    autoFilled: null,
    seen: values,
  });
  // Read from the form, because the last render may be outdated.
  const readState = (): TransferAutoFillState => {
    const { written, autoFilled } = memory.current;
    return { values: amountsOf(form.getState().values), written, autoFilled };
  };

  // The ref is updated before the form. When the form then renders with 90 in `toAmount`, `seen`
  // already holds 90, so followUser skips it and no edit event sends the fill back the other way.
  const write = (field: TransferAmountField, value: number | null) => {
    memory.current.written = { ...memory.current.written, [field]: value };
    memory.current.seen = { ...memory.current.seen, [field]: value };
    fillIn(form, { [field]: value });
  };
  const handle = (event: TransferAutoFillEvent) => {
    const { fill, autoFilled } = nextTransferAutoFill(readState(), event, converter);
    // Stored even when the fill below is held back because its field has focus.
    memory.current.autoFilled = autoFilled;
    // The focused field is never changed.
    if (fill && !form.getFieldState(fill.field)?.active) write(fill.field, fill.value);
  };

  const currencies = useRef({ fromCurrency, toCurrency });
  const forgetOutdated = useEffectEvent((changed: 'fromCurrency' | 'toCurrency', currency: string | undefined) => {
    const before = currencies.current[changed];
    // An emptied currency leaves the remembered one in place: USD, none, USD clears nothing, while
    // USD, none, EUR counts as a change from USD to EUR.
    if (!currency || before === currency) return;
    currencies.current[changed] = currency;
    // The first currency chosen is only remembered, as no amount was entered for an earlier one.
    if (!before) return;
    // Must come before the reset below, because readState passes `written` and `autoFilled` on to
    // the choice of the field to clear.
    write(outdatedTransferAmount(readState(), changed), null);
    Object.assign(memory.current, { written: NOTHING_WRITTEN, autoFilled: null });
  });
  useEffect(() => forgetOutdated('fromCurrency', fromCurrency), [fromCurrency]);
  useEffect(() => forgetOutdated('toCurrency', toCurrency), [toCurrency]);

  const followUser = useEffectEvent(() => {
    for (const field of FIELDS) {
      const value = values[field];
      if (value === memory.current.seen[field]) continue;
      memory.current.seen = { ...memory.current.seen, [field]: value };
      // A value equal to the last one written is not reported. If the hook wrote 90 and the user
      // types 91 and then 90 again, only the 91 is an edit.
      if (value !== memory.current.written[field]) handle({ type: 'userEdit', field });
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever an amount has changed
  useEffect(() => followUser(), [values.amount, values.toAmount]);

  const recorded = amountsOf(form.getState().initialValues as TransferValues);
  const isRecorded = recorded.amount !== null && recorded.toAmount !== null;
  /** Undefined until there is a rate. */
  const [computed, setComputed] = useState<TransferAmountField | null>();
  // Setting state while rendering ends after one repeat, since `computed` is then a field or null.
  // It is decided with the first converter only; later rates do not reopen the question.
  if (isRecorded && computed === undefined && converter) setComputed(computedTransferAmount(recorded, converter));
  const adoptComputed = useEffectEvent((field: TransferAmountField) => {
    // Treats the recorded amount as one that this hook wrote, so that a later rate may replace it.
    Object.assign(memory.current, { written: { ...NOTHING_WRITTEN, [field]: recorded[field] }, autoFilled: field });
  });
  useEffect(() => {
    if (computed) adoptComputed(computed);
  }, [computed]);

  const isAsRecorded = isRecorded && isSameContent(values, recorded);
  const followRate = useEffectEvent(() => {
    // Another day changes nothing of what has arrived.
    if (isAsRecorded) return;
    handle({ type: 'rateChanged' });
    // Read again, because handling the event may have changed both the form and `autoFilled`.
    const state = readState();
    // An amount that was computed with another day's rate is wrong for this one.
    const { autoFilled } = state;
    // Only the status 'missing' clears the amount; under any other status without a rate it stays.
    // An amount that the user owns is kept as well.
    if (rateState.status === 'missing' && autoFilled && !isUserOwned(state, autoFilled)) write(autoFilled, null);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever there is another rate, or none
  useEffect(() => followRate(), [converter, rateState.status]);

  // Applies only while the amounts are as recorded: once one is edited, this check no longer hides
  // the rate. A null `computed`, in contrast, hides it for as long as the form is mounted.
  const isExplained = !isAsRecorded || !converter || computedTransferAmount(recorded, converter, 0) !== null;
  return computed === null || !isExplained ? IDLE_RATE : rateState;
};
