import { type CurrencyRate, convertAmount, roundToCents } from '@quorvelane/domain/currencies';
import type { Enum } from '@quorvelane/domain/enums';

/** What a price is for: each tooth, or the whole service (null). */
export type PricingUnit = Enum<'pricing_unit'> | null;
export type PricingUnitOption = { value: PricingUnit; label: string };

export const PRICING_UNIT_LABEL = 'طريقة التسعير';
export const SERVICE_PRICING_UNIT_OPTIONS: readonly PricingUnitOption[] = [
  { value: null, label: 'للخدمة كلّها' },
  { value: 'tooth', label: 'لكلّ سن' },
];
export const LAB_SERVICE_PRICING_UNIT_OPTIONS: readonly PricingUnitOption[] = [
  { value: null, label: 'للخدمة كلّها' },
  { value: 'tooth', label: 'لكلّ سن أو قطعة' },
];
/** For units that only newer versions know. */
export const UNKNOWN_PRICING_UNIT_LABEL = 'لكلّ قطعة';

export const parsePricingUnit = (text: string | null | undefined): PricingUnit => (text === 'tooth' ? 'tooth' : null);

/** The unit's label beside a price; null if the price is for the whole service. */
export const pricingUnitLabel = (unit: string | null | undefined, kind: 'service' | 'lab_service'): string | null => {
  if (!unit) return null;
  const options = kind === 'service' ? SERVICE_PRICING_UNIT_OPTIONS : LAB_SERVICE_PRICING_UNIT_OPTIONS;
  return options.find(({ value }) => value === unit)?.label ?? UNKNOWN_PRICING_UNIT_LABEL;
};

type Given = number | string | null | undefined;
const isGiven = (value: Given) => value !== null && value !== undefined && value !== '';

/** The unit to store with a price. Without a complete price, there is no unit. */
export const pricingUnitForPrice = (unit: string | null | undefined, amount: Given, currency: Given): PricingUnit =>
  isGiven(amount) && isGiven(currency) ? parsePricingUnit(unit) : null;

/** The number by which the price is multiplied; 1 even for a treatment without teeth. */
export const resolveUnitQuantity = (unit: PricingUnit, toothCount: number): number =>
  unit === 'tooth' ? Math.max(toothCount, 1) : 1;

export const applyUnitPrice = (unitAmount: number, unit: PricingUnit, toothCount: number): number =>
  roundToCents(unitAmount * resolveUnitQuantity(unit, toothCount));

/** The largest relative difference from the expected total. */
export const TOOTH_PRICING_DETECTION_TOLERANCE = 0.05;
const EXACT_BELOW = 0.01;

type Detection = {
  enteredAmount: number;
  enteredCurrency: string;
  unitAmount: number | null | undefined;
  unitCurrency: string | null | undefined;
  currentUnit: PricingUnit;
  toothCount: number;
  /** From the service's currency to the entered one; not needed where they are the same. */
  rate?: CurrencyRate | null;
};

export type DetectedToothPricing = {
  toothCount: number;
  unitAmount: number;
  unitCurrency: string;
  unitAmountInEnteredCurrency: number;
  isExact: boolean;
};

const isPositive = (amount: number | null | undefined): amount is number =>
  Number.isFinite(amount) && Number(amount) > 0;

/**
 * Detects that the entered amount is the service's price times the number of teeth, which suggests that it is priced
 * per tooth.
 */
export const detectToothPricing = ({
  enteredAmount,
  enteredCurrency,
  unitAmount,
  unitCurrency,
  currentUnit,
  toothCount,
  rate,
}: Detection): DetectedToothPricing | null => {
  if (currentUnit !== null || toothCount < 2) return null;
  if (!isPositive(unitAmount) || !unitCurrency || !isPositive(enteredAmount)) return null;
  const isSameCurrency = unitCurrency === enteredCurrency;
  if (!isSameCurrency && !rate) return null;
  const unitAmountInEnteredCurrency =
    isSameCurrency || !rate ? unitAmount : convertAmount(unitAmount, unitCurrency, enteredCurrency, rate);
  if (!isPositive(unitAmountInEnteredCurrency)) return null;
  const expected = unitAmountInEnteredCurrency * toothCount;
  const difference = Math.abs(enteredAmount - expected);
  if (difference > expected * TOOTH_PRICING_DETECTION_TOLERANCE) return null;
  return { toothCount, unitAmount, unitCurrency, unitAmountInEnteredCurrency, isExact: difference < EXACT_BELOW };
};
