import { type CurrencyRate, convertAmount, roundToCents } from '@quorvelane/domain/currencies';

/** The two amounts of a transfer: sent and received. */
export type TransferAmountField = 'amount' | 'toAmount';
type Amounts = Readonly<Record<TransferAmountField, number | null>>;

export type TransferAutoFillState = {
  values: Amounts;
  /** The amounts that were last filled in automatically. */
  written: Amounts;
  /** The field that is computed from the other. */
  autoFilled: TransferAmountField | null;
};

export type TransferAutoFillEvent = { type: 'userEdit'; field: TransferAmountField } | { type: 'rateChanged' };

type TransferConverter = { forward: (sent: number) => number; reverse: (received: number) => number };

/** Converts between the two amounts; null without a usable rate. */
export const transferRateFor = (
  fromCurrency: string,
  toCurrency: string,
  rate: CurrencyRate,
): TransferConverter | null => {
  if (!(Number.isFinite(rate.buy_rate) && rate.buy_rate > 0)) return null;
  const reversed = { ...rate, buy_rate: 1 / rate.buy_rate };
  return {
    forward: (sent) => roundToCents(convertAmount(sent, fromCurrency, toCurrency, rate)),
    reverse: (received) => roundToCents(convertAmount(received, toCurrency, fromCurrency, reversed)),
  };
};

/** Of older days only some rates stay, so an amount is seldom exactly what its rate makes of the other one later. */
const MAX_RATE_DRIFT = 0.02;

/** The amount of a recorded transfer that was computed from the other; null if somebody entered both. */
export const computedTransferAmount = (
  { amount, toAmount }: Amounts,
  { forward, reverse }: TransferConverter,
  maxDrift = MAX_RATE_DRIFT,
): TransferAmountField | null => {
  if (amount === null || toAmount === null) return null;
  const received = forward(amount);
  if (received !== toAmount && reverse(toAmount) === amount) return 'amount';
  return Math.abs(received - toAmount) <= maxDrift * toAmount ? 'toAmount' : null;
};

const otherOf = (field: TransferAmountField): TransferAmountField => (field === 'amount' ? 'toAmount' : 'amount');

/** Whether the user entered the field's value. */
export const isUserOwned = ({ values, written }: TransferAutoFillState, field: TransferAmountField): boolean =>
  values[field] !== null && values[field] !== written[field];

type Decision = {
  fill: { field: TransferAmountField; value: number } | null;
  autoFilled: TransferAmountField | null;
};

/** Decides which amount is computed from the other. It never replaces one that the user entered. */
export const nextTransferAutoFill = (
  state: TransferAutoFillState,
  event: TransferAutoFillEvent,
  converter: TransferConverter | null,
): Decision => {
  const isOfUser = (field: TransferAmountField) => isUserOwned(state, field);
  const fillFrom = (source: TransferAmountField, autoFilled: TransferAmountField | null): Decision => {
    const field = otherOf(source);
    const given = state.values[source];
    const value = given === null ? undefined : converter?.[field === 'toAmount' ? 'forward' : 'reverse'](given);
    return value !== undefined && Number.isFinite(value)
      ? { fill: { field, value }, autoFilled: field }
      : { fill: null, autoFilled };
  };

  if (event.type === 'userEdit') {
    const autoFilled = state.autoFilled === event.field ? null : state.autoFilled;
    return isOfUser(otherOf(event.field)) ? { fill: null, autoFilled } : fillFrom(event.field, autoFilled);
  }
  if (!converter) return { fill: null, autoFilled: state.autoFilled };
  const target = state.autoFilled ?? (isOfUser('amount') ? 'toAmount' : 'amount');
  // Without an auto-filled field, exactly one amount must be the user's, so that the other can be computed from it.
  const isSettled = isOfUser(target) || (!state.autoFilled && !isOfUser(otherOf(target)));
  return isSettled ? { fill: null, autoFilled: null } : fillFrom(otherOf(target), state.autoFilled);
};

/** The amount to clear after the user has chosen a wallet of another currency. */
export const outdatedTransferAmount = (
  state: TransferAutoFillState,
  changed: 'fromCurrency' | 'toCurrency',
): TransferAmountField => (changed === 'toCurrency' || isUserOwned(state, 'amount') ? 'toAmount' : 'amount');
