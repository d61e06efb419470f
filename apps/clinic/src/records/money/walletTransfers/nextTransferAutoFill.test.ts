/*
 * Runs `nextTransferAutoFill` through a table of cases. A row gives the amounts, what was last
 * filled in, the event and the rate, and then the expected fill and the field that counts as
 * computed afterwards.
 */
import { expect, it } from 'vitest';
import {
  nextTransferAutoFill,
  type TransferAmountField,
  type TransferAutoFillState,
  transferRateFor,
} from './nextTransferAutoFill';

/**
 * Buying and selling use one rate, so a case needs a single number. For a rate of 0
 * `transferRateFor` returns null, which is how the last two rows cover a missing converter.
 */
const converterAt = (buy_rate: number) =>
  transferRateFor('USD', 'EUR', { buy_rate, sell_rate: buy_rate, timestamp: new Date(0) });

type Amounts = [sent: number | null, received: number | null];
/**
 * An amount counts as the user's if it isn't null and differs from its written one. With values
 * [1000, 90] and written [null, 90], the 90 was filled in automatically and may be replaced by
 * 1000 × 0.9 = 900.
 */
const stateOf = (
  [amount, toAmount]: Amounts,
  [writtenAmount, writtenToAmount]: Amounts,
  autoFilled: TransferAmountField | null,
): TransferAutoFillState => ({
  values: { amount, toAmount },
  written: { amount: writtenAmount, toAmount: writtenToAmount },
  autoFilled,
});

/**
 * As `written`, it means that nothing was filled in yet, so both amounts of a recorded transfer
 * count as entered.
 */
const NONE: Amounts = [null, null];

// The cent case rounds 0.55 × 0.9 = 0.495 to 0.5.
it.each<
  [
    string,
    /** What was changed last: one of the amounts, or the rate. */
    changed: TransferAmountField | 'rate',
    values: Amounts,
    written: Amounts,
    autoFilled: TransferAmountField | null,
    rate: number,
    filled: [TransferAmountField, number] | null,
    next: TransferAmountField | null,
  ]
>([
  ['what arrives, from what is sent', 'amount', [100, null], NONE, null, 0.9, ['toAmount', 90], 'toAmount'],
  ['what is sent, from what arrives', 'toAmount', [null, 90], NONE, null, 0.9, ['amount', 100], 'amount'],
  ['to the cent', 'amount', [0.55, null], NONE, null, 0.9, ['toAmount', 0.5], 'toAmount'],
  ['the other amount at each digit', 'amount', [1000, 90], [null, 90], 'toAmount', 0.9, ['toAmount', 900], 'toAmount'],
  ['nothing over an amount that the user is entering', 'toAmount', [100, 95], [null, 90], 'toAmount', 0.9, null, null],
  ['nothing over an earlier entry if the other amount changes', 'amount', [200, 95], [null, 90], null, 0.9, null, null],
  ['nothing in a field that is being emptied', 'toAmount', [100, null], [null, 90], 'toAmount', 0.9, null, null],
  ['an emptied field at a new amount', 'amount', [200, null], [null, 90], null, 0.9, ['toAmount', 180], 'toAmount'],
  ['an emptied field at a new rate', 'rate', [100, null], [null, 90], null, 0.92, ['toAmount', 92], 'toAmount'],
  ['what it filled in, at a new rate', 'rate', [100, 90], [null, 90], 'toAmount', 0.92, ['toAmount', 92], 'toAmount'],
  ['nothing in a recorded transfer', 'rate', [100, 95], NONE, null, 0.9, null, null],
  ['nothing without any amount', 'rate', NONE, NONE, null, 0.9, null, null],
  ['nothing at a rate of 0', 'amount', [100, null], NONE, null, 0, null, null],
  ['nothing at a rate of 0, keeping what it filled in', 'rate', [100, 90], [null, 90], 'toAmount', 0, null, 'toAmount'],
])('fills in %s', (_what, changed, values, written, autoFilled, rate, filled, next) => {
  // A new rate names no field; the function has to find the target itself.
  const event = changed === 'rate' ? { type: 'rateChanged' as const } : { type: 'userEdit' as const, field: changed };
  expect(nextTransferAutoFill(stateOf(values, written, autoFilled), event, converterAt(rate))).toEqual({
    fill: filled && { field: filled[0], value: filled[1] },
    autoFilled: next,
  });
});
