/*
 * Computes the values of the discount form, in which the discount, the total and the single prices
 * depend on each other. discountValuesOf makes the starting values; after an edit, followChange
 * compares the old and new values and recalculates whatever follows from the edited field. A new
 * discount or total is distributed over the treatments by spreadTotal, while a new price is added
 * up into the total. validateDiscount then reports errors per field. The functions are pure and
 * return new values instead of changing their input.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import type { Enum } from '@quorvelane/domain/enums';
import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import { type AmountValue, readAmount, readNumber } from '#/utils/evaluateExpression';

export const DISCOUNT_TYPE_TEXTS: Readonly<Record<Enum<'DiscountType'>, string>> = {
  absolute: 'مبلغ الخصم',
  ratio: 'نسبة الخصم',
};

export type DiscountedTreatment = { id: string; name: string; amountBefore: number; amountAfter: AmountValue };

/** The values of the discount form. All amounts are in one currency. */
export type DiscountFormValues = {
  totalBefore: number;
  /**
   * Holds the input as entered, which may be empty or unreadable, so it goes through readAmount
   * before any calculation.
   */
  totalAfter: AmountValue;
  discountType?: Enum<'DiscountType'> | null;
  /** The discount as an amount or a percentage; empty if the prices were entered instead. */
  discountValue?: AmountValue;
  treatments: readonly DiscountedTreatment[];
};

type ChosenTreatment = { id: string; name: string | null; amount: number | null };

export const discountValuesOf = (chosen: readonly ChosenTreatment[]): DiscountFormValues => {
  // A treatment without a price counts as 0, here and in its own amounts.
  const total = chosen.reduce((sum, { amount }) => sum + (amount ?? 0), 0);
  return {
    totalBefore: total,
    totalAfter: total,
    treatments: chosen.map(({ id, name, amount }) => ({
      id,
      name: name || 'علاج',
      amountBefore: amount ?? 0,
      amountAfter: amount ?? 0,
    })),
  };
};

/** The discount as a number, limited to 0–100 if it is a percentage. */
export const discountOf = ({ discountType, discountValue }: DiscountFormValues) => {
  // A missing type is treated as an amount. Unreadable input counts as 0 in both branches.
  if (discountType !== 'ratio') return readAmount(discountValue) ?? 0;
  return Math.min(100, Math.max(0, readNumber(discountValue) ?? 0));
};

/** The discounted total; undefined if there is nothing to discount. */
export const totalAfterDiscount = (values: DiscountFormValues): number | undefined => {
  const { totalBefore, discountType, treatments } = values;
  // A zero total would leave nothing to divide, and followChange takes undefined as a sign to
  // leave the prices alone.
  if (!totalBefore || treatments.length === 0) return undefined;
  const discount = discountOf(values);
  // 15% off 99.99 gives 84.9915, rounded to 84.99. An amount of 130 off 100 stops at 0.
  return discountType === 'ratio'
    ? roundToCents(totalBefore * (1 - discount / 100))
    : Math.max(0, totalBefore - discount);
};

/**
 * Distributes a new total in proportion to the amounts, rounded to cents, or to whole numbers if all amounts are whole.
 * No amount grows unless the total does.
 */
export const spreadTotal = (total: number, amounts: readonly number[]): number[] => {
  const before = amounts.reduce((sum, amount) => sum + amount, 0);
  // Shares are fractions of this sum, so it must not be zero.
  if (before <= 0) return [...amounts];
  // Calculates in whole units if the total and the amounts are all whole, otherwise in cents.
  const unitsPerOne = [total, ...amounts].every(Number.isInteger) ? 1 : 100;
  const shares = amounts.map((amount) => (amount / before) * total * unitsPerOne);
  const units = shares.map(Math.floor);
  // Rounding down loses units: 250 over three amounts of 100 gives 83 each, 249 together, so 1 is
  // left.
  const left = Math.round(total * unitsPerOne) - units.reduce((sum, part) => sum + part, 0);
  // The largest fractions get the units left over. The sort is stable, so equal fractions favour
  // the earlier treatment: 84, 83, 83.
  const byFraction = shares
    .map((share, index) => ({ index, fraction: share - Math.floor(share) }))
    .sort((one, other) => other.fraction - one.fraction);
  for (const { index } of byFraction.slice(0, left)) units[index] = (units[index] ?? 0) + 1;
  return units.map((part) => part / unitsPerOne);
};

/**
 * Starts from the prices before the discount, so repeated changes don't build on each other. It
 * leaves totalAfter to the caller.
 */
const withTotal = (values: DiscountFormValues, totalAfter: number): DiscountFormValues => {
  const amounts = spreadTotal(
    totalAfter,
    values.treatments.map(({ amountBefore }) => amountBefore),
  );
  return {
    ...values,
    treatments: values.treatments.map((treatment, index) => ({ ...treatment, amountAfter: amounts[index] })),
  };
};

/** Updates the other values after the user changed the discount, the total or the price of one treatment. */
export const followChange = (before: DiscountFormValues, now: DiscountFormValues): DiscountFormValues => {
  // The first difference found decides: discount, then total, then prices.
  if (now.discountValue !== before.discountValue || now.discountType !== before.discountType) {
    // Emptying a discount must restore the prices, so the earlier value counts too. Choosing a
    // type while no discount is entered changes nothing.
    const isEntered = readAmount(now.discountValue) !== null || readAmount(before.discountValue) !== null;
    const totalAfter = isEntered ? totalAfterDiscount(now) : undefined;
    return totalAfter === undefined ? now : { ...withTotal(now, totalAfter), totalAfter };
  }
  if (now.totalAfter !== before.totalAfter) {
    const total = readAmount(now.totalAfter);
    // An impossible total stays in the field for validation to report, and the prices keep their
    // values.
    const isPossible = total !== null && total >= 0 && total <= now.totalBefore;
    return { ...(isPossible ? withTotal(now, total) : now), discountValue: null };
  }
  // Compares by position, so both lists need the same order. Prices of 50 and 270 make a total of
  // 320, and an unreadable price adds 0.
  if (now.treatments.some(({ amountAfter }, index) => amountAfter !== before.treatments[index]?.amountAfter)) {
    const total = now.treatments.reduce((sum, { amountAfter }) => sum + (readAmount(amountAfter) ?? 0), 0);
    return { ...now, totalAfter: roundToCents(total), discountValue: null };
  }
  return now;
};

export const NO_AMOUNT_ERROR = 'يجب إدخال المبلغ';
export const NEGATIVE_ERROR = 'لا يمكن أن تكون القيمة سالبة';
export const RAISED_ERROR = 'لا يمكن أن تكون القيمة بعد الخصم أكبر من القيمة قبل الخصم';

const errorOf = (after: AmountValue, before: number) => {
  const amount = readAmount(after);
  if (amount === null) return NO_AMOUNT_ERROR;
  if (hasPositiveAmount(amount - before)) return RAISED_ERROR;
  return amount < 0 ? NEGATIVE_ERROR : undefined;
};

/** The errors by field name. */
export const validateDiscount = ({ totalBefore, totalAfter, treatments }: DiscountFormValues) => {
  const total = errorOf(totalAfter, totalBefore);
  // Keeps an empty object for each treatment without an error, so positions match the form's list.
  const ofTreatments = treatments.map(({ amountBefore, amountAfter }) => {
    const error = errorOf(amountAfter, amountBefore);
    return error ? { amountAfter: error } : {};
  });
  // Leaves out keys without errors, so valid input gives an empty object.
  return {
    ...(total && { totalAfter: total }),
    ...(ofTreatments.some(({ amountAfter }) => amountAfter) && { treatments: ofTreatments }),
  };
};
