/*
 * Draws one treatment of a payment as a checkbox with its share, a bar of its progress and what
 * stays owed. The amounts arrive already computed and the row keeps no state of its own: a press
 * reports the wanted state through `onToggle`, and the result comes back as new props. The
 * exported component only gives the memoized `Row` a handler that never changes, so that a new
 * `onToggle` from the list does not draw it again.
 */
import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import Check from 'lucide-react-native/icons/check';
import { type ComponentProps, memo, useCallback, useEffect, useRef } from 'react';
import { Pressable, View } from 'react-native';
import { CheckboxBox } from '#/components/Checkbox';
import { Icon } from '#/components/Icon';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { isSameContent } from '#/utils/isSameContent';
import { mergeClasses } from '#/utils/mergeClasses';
import { CrossCurrencyRateLine } from '../money/rates/CrossCurrencyRateLine';
import type { CurrencyRateState } from '../money/rates/currencyRateState';
import { TreatmentTeeth } from '../treatments/TreatmentTeeth';
import type { ToothIdsArray } from '../treatments/useTreatmentToothIds';

type Props = {
  treatmentId: string;
  treatmentName: string | null;
  /** The patient's name, in lists with several patients. */
  subtitle?: string | null;
  /**
   * Left out of the row when null or empty, like the subtitle.
   */
  notes?: string | null;
  toothIdsArray?: ToothIdsArray;
  treatmentCurrency: string;
  /** The share of this payment that the treatment gets. */
  allocatedInTreatmentCurrency: number;
  /**
   * `total` and `paidSoFar` are in the treatment's currency, like the share. The row subtracts and
   * compares the three without converting them.
   */
  total: number;
  paidSoFar: number;
  /**
   * Together with `isIndeterminate` this is announced as "mixed". An unchecked row is never mixed
   * for screen readers.
   */
  isChecked: boolean;
  isDisabled: boolean;
  /**
   * Shown only while the row is disabled, so a list may pass a reason for enabled rows too, as the
   * credit settlement does.
   */
  disabledReason?: string | null;
  /** Whether its share covers only a part of what is owed. */
  isIndeterminate: boolean;
  /**
   * Gets the state that the press asks for, not the current one. The row looks unchanged until the
   * parent passes a new `isChecked`.
   */
  onToggle: (isChecked: boolean) => void;
  /** Null when it is paid in its own currency. */
  conversion: { fundingCurrency: string; fundingAmount: number; rateState: CurrencyRateState } | null;
  /** "payment" is money that comes in, "payout" money that goes out, "credit" the patient's credit that is used. */
  tone: 'payment' | 'payout' | 'credit';
  /** Every other row is shaded. */
  variant?: 'odd' | 'even';
};

/**
 * Says for each tone how the share is colored, whether it carries a sign, and the color of its
 * part of the bar. `as const` keeps the exact strings as types instead of widening them to
 * `string`.
 */
const looks = {
  payment: { share: 'positive', sign: 'exceptZero', bar: 'bg-success-600' },
  payout: { share: 'neutral', sign: 'auto', bar: 'bg-success-600' },
  credit: { share: 'credit', sign: 'auto', bar: 'bg-info-600' },
} as const;

/** A row of a payment for several treatments: the treatment's share, and what is left to pay after it. */
export function CrossCurrencyTreatmentRow({ onToggle, ...props }: Props) {
  // Rows are memoized: of perhaps two hundred, only those whose share changes render again at each keystroke.
  const latest = useRef(onToggle);
  // Without a dependency list, this runs after each render that is committed. With an empty one, a
  // press would call the handler of the first render, with the state it saw then.
  useEffect(() => {
    latest.current = onToggle;
  });
  // The empty dependency list keeps this function the same for the life of the row. It looks up
  // the handler only when pressed, so it still reaches the newest one.
  return <Row {...props} onToggle={useCallback((isChecked: boolean) => latest.current(isChecked), [])} />;
}

/**
 * `isSameContent` takes the place of memo's own comparison, for which a new `conversion` object
 * with equal values would already be a change.
 */
const Row = memo(
  ({
    treatmentId,
    treatmentName,
    subtitle,
    notes,
    toothIdsArray,
    treatmentCurrency,
    allocatedInTreatmentCurrency: share,
    total,
    paidSoFar,
    isChecked,
    isDisabled,
    disabledReason,
    isIndeterminate,
    onToggle,
    conversion,
    tone,
    variant,
  }: Props) => {
    const look = looks[tone];
    // Never negative: if 120 were paid of 100, nothing is owed. With 30 paid of 100, 70 is owed.
    const owed = Math.max(0, total - paidSoFar);
    // With 70 owed and a share of 50, 20 is left, and the bar is divided 30 to 50 to 20. A share
    // above the debt leaves 0.
    const left = Math.max(0, owed - share);
    // Without a share, neither an amount nor an outcome is shown, so a row that gets nothing is
    // not announced as paid in full.
    const hasShare = hasPositiveAmount(share);
    // The text itself, or a falsy value. It takes the place of the bar; a row that is disabled
    // without a reason keeps its bar.
    const refusal = isDisabled && disabledReason;
    return (
      <View className={mergeClasses(variant === 'odd' && 'bg-background-50')}>
        <Pressable
          role="checkbox"
          aria-checked={isChecked && isIndeterminate ? 'mixed' : isChecked}
          disabled={isDisabled}
          testID={`payable-${treatmentId}`}
          onPress={() => onToggle(!isChecked)}
          className={mergeClasses(
            'flex-row gap-3 px-4 py-2.5 web:focus-visible:-outline-offset-2',
            !isDisabled && 'active:bg-background-200 web:hover:bg-background-100',
          )}
        >
          <CheckboxBox isChecked={isChecked} isIndeterminate={isIndeterminate} isDisabled={isDisabled} />
          <View className="min-w-0 flex-1 gap-1">
            <View className="flex-row items-center gap-2">
              <View className="min-w-0 flex-1 flex-row items-center gap-2">
                <Text
                  numberOfLines={1}
                  className={mergeClasses('shrink font-medium', isDisabled && 'text-typography-500')}
                >
                  {treatmentName || 'معالجة بدون اسم'}
                </Text>
                <TreatmentTeeth toothIdsArray={toothIdsArray} />
              </View>
              {hasShare && (
                <StyledCurrency
                  amount={conversion ? conversion.fundingAmount : share}
                  currency={conversion ? conversion.fundingCurrency : treatmentCurrency}
                  variant={look.share}
                  signDisplay={look.sign}
                  bold
                />
              )}
            </View>
            {subtitle ? (
              <SensitiveText numberOfLines={1} className="text-typography-500 text-xs">
                {subtitle}
              </SensitiveText>
            ) : null}
            {!refusal && <Bar parts={[paidSoFar, share, left]} shareLook={look.bar} />}
            <View className="flex-row items-center justify-between gap-3">
              <Text className="shrink text-typography-500 text-xs">
                {'باقٍ '}
                <Debt amount={owed} currency={treatmentCurrency} />
                {hasPositiveAmount(paidSoFar) && (
                  <>
                    {' من '}
                    <Debt amount={total} currency={treatmentCurrency} isSymbolHidden />
                  </>
                )}
              </Text>
              {hasShare && <Outcome left={left} currency={treatmentCurrency} />}
            </View>
            {notes ? (
              <SensitiveText numberOfLines={1} className="text-typography-500 text-xs">
                {notes}
              </SensitiveText>
            ) : null}
            {refusal ? <Text className="text-typography-500 text-xs">{refusal}</Text> : null}
          </View>
        </Pressable>
        {conversion && (
          // Outside the checkbox, because it has a control of its own. The padding aligns it with the name.
          <View className="-mt-1.5 ps-12 pe-4 pb-2.5">
            <CrossCurrencyRateLine
              state={conversion.rateState}
              fromCurrency={conversion.fundingCurrency}
              toCurrency={treatmentCurrency}
            />
          </View>
        )}
      </View>
    );
  },
  isSameContent,
);

const Debt = (props: Pick<ComponentProps<typeof StyledCurrency>, 'amount' | 'currency' | 'isSymbolHidden'>) => (
  <StyledCurrency {...props} size="xs" className="text-typography-500 text-xs" />
);

/** What was paid before, what is paid now, and what is left. */
const Bar = ({ parts: [before, now, left], shareLook }: { parts: [number, number, number]; shareLook: string }) => (
  <View className="h-1 flex-row gap-px overflow-hidden rounded-full">
    {before > 0 && <View className="bg-outline-400/60" style={{ flex: before }} />}
    {now > 0 && <View className={shareLook} style={{ flex: now }} />}
    {left > 0 && <View className="bg-background-300" style={{ flex: left }} />}
  </View>
);

/**
 * Speaks of the time after this payment: the amount still owed or, when no positive amount is
 * left, that the treatment is paid in full.
 */
const Outcome = ({ left, currency }: { left: number; currency: string }) =>
  hasPositiveAmount(left) ? (
    <Text className="text-typography-500 text-xs">
      {'يبقى '}
      <Debt amount={left} currency={currency} />
    </Text>
  ) : (
    <View className="flex-row items-center gap-1">
      <Icon as={Check} className="size-3.5 text-success-600" />
      <Text className="text-typography-500 text-xs">تُسدَّد بالكامل</Text>
    </View>
  );
