/*
 * Draws the fields of a discount and keeps them consistent while the member types. The type and
 * size of the discount, the new price of each treatment and the new total all live in one form; a
 * subscription to its values compares them with the previous ones and writes the amounts that have
 * to follow back into the form. The rows on the screen come from the form's treatments, while the
 * list's rows, looked up by id, add tooth numbers and what was already paid. From the latter, a
 * row warns when its new price falls below the payments.
 */
import { type Ref, useEffect } from 'react';
import { useForm } from 'react-final-form';
import { type TextInput, View } from 'react-native';
import { SelectField } from '#/components/forms/fieldKit/choiceFields';
import { FormField } from '#/components/forms/fieldKit/FormField';
import type { FieldName } from '#/components/forms/fieldKit/fieldName';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { MathNumberInput } from '#/components/money/MathNumberInput';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { getTreatmentPaymentState } from '#/records/money/treatmentPaymentState';
import type { ToothId } from '#/records/teeth/toothIds';
import { useToothNumbersText } from '#/records/teeth/useToothNumbersText';
import {
  DISCOUNT_TYPE_TEXTS,
  type DiscountedTreatment,
  type DiscountFormValues,
  followChange,
} from '#/records/treatments/discount/discountValues';
import type { PatientTreatmentRow } from '#/records/treatments/list/patientTreatmentRow';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';

/**
 * One shared array as the default for `teeth`, so that a row without teeth, like the total, passes
 * the same reference on each render.
 */
const NO_TEETH: readonly ToothId[] = [];
const TYPES = [
  { key: 'absolute', textValue: DISCOUNT_TYPE_TEXTS.absolute },
  { key: 'ratio', textValue: DISCOUNT_TYPE_TEXTS.ratio },
];

/** Updates the other amounts of the form when one of them is edited. */
const useFollowingAmounts = () => {
  const form = useForm<DiscountFormValues>();
  useEffect(() => {
    // The previous values tell `followChange` which amount was edited. They are kept in the
    // closure and not in state, since a change of them needs no render.
    let before = form.getState().values;
    return form.subscribe(
      ({ values }) => {
        const now = followChange(before, values);
        // Stored before the form is changed, because the changes below notify this subscriber
        // again. It then compares with the values just written, not with those from before the
        // edit, so its own changes don't look like a new edit by the member.
        before = now;
        // Getting the same object back means that nothing has to follow. This identity check is
        // what ends the round of notifications.
        if (now === values) return;
        // The batch notifies subscribers once, after the last change. Without it, this subscriber
        // would run between the changes and treat a half-updated form as an edit.
        form.batch(() => {
          form.change('discountValue', now.discountValue);
          form.change('totalAfter', now.totalAfter);
          now.treatments.forEach(({ amountAfter }, index) => {
            form.change(`treatments[${index}].amountAfter` as never, amountAfter as never);
          });
        });
      },
      { values: true },
    );
  }, [form]);
};

type Props = {
  currency: string;
  /** The treatments as the list shows them. */
  rows: ReadonlyMap<string, PatientTreatmentRow>;
  /**
   * Goes to the field for the size of the discount, not to the type that stands before it.
   */
  initialFocusRef: Ref<TextInput>;
};

/** The fields of a discount: its size, and the new price of each treatment. */
export function DiscountFormContent({ currency, rows, initialFocusRef }: Props) {
  useFollowingAmounts();
  const isRatio = useFormValue('discountType') === 'ratio';
  // The position in this array is part of the field names below, so the rows must be drawn in the
  // order of the form's array. The total row appears from two treatments on; for a single one it
  // would repeat the row above.
  const treatments = useFormValue<readonly DiscountedTreatment[]>('treatments') ?? [];
  const totalBefore = useFormValue<number>('totalBefore') ?? 0;
  return (
    <>
      <View className="flex-row gap-x-3">
        <View className="min-w-0 grow basis-0">
          <SelectField<DiscountFormValues>
            name="discountType"
            label="نوع الخصم"
            items={TYPES}
            searchable="never"
            clearable={false}
            testID="discount-type"
          />
        </View>
        <View className="min-w-0 grow basis-0">
          <FormField<DiscountFormValues, AmountValue> name="discountValue" label={isRatio ? 'النسبة ٪' : 'القيمة'}>
            {({ label, ...bound }) => (
              <MathNumberInput
                ref={initialFocusRef}
                aria-label={label}
                currency={currency}
                isPercentage={isRatio}
                testID="discount-value"
                {...bound}
              />
            )}
          </FormField>
        </View>
      </View>
      <View className="flex-row gap-3 pb-1">
        <Text className="flex-1 text-typography-500 text-xs">المعالجة</Text>
        <Text className="text-typography-500 text-xs">قبل الخصم</Text>
        <Text className="w-28 text-typography-500 text-xs">بعد الخصم</Text>
      </View>
      {treatments.map(({ id, name, amountBefore, amountAfter }, index) => (
        <AmountRow
          key={id}
          name={`treatments[${index}].amountAfter`}
          title={name}
          teeth={rows.get(id)?.tooth_ids}
          before={amountBefore}
          currency={currency}
          excess={excessOf(amountAfter, rows.get(id))}
        />
      ))}
      {treatments.length > 1 && (
        <View className="border-outline-200 border-t pt-3">
          <AmountRow name="totalAfter" title="المجموع" before={totalBefore} currency={currency} isTotal />
        </View>
      )}
    </>
  );
}

/** What was paid beyond the new price, as far as the member may know. */
const excessOf = (amountAfter: AmountValue, row: PatientTreatmentRow | undefined) => {
  // With a price of 100 and 30 remaining, 70 was paid. A new price of 60 then leaves 60 - 70 =
  // -10, which is 10 too much; a new price of 90 leaves 20, and there is no warning.
  const amount = readAmount(amountAfter);
  // Without a readable new price, the list's row or both of its amounts, the paid part can't be
  // worked out, and the row shows no warning instead of a wrong one.
  if (amount === null || !row || row.amount === null || row.remaining_amount === null) return undefined;
  const paid = row.amount - row.remaining_amount;
  const payment = getTreatmentPaymentState({ amount, remainingAmount: amount - paid });
  return payment.state === 'overpaid' ? payment.excess : undefined;
};

type RowProps = {
  /**
   * The path of the value in the form. It also ends the test id, as in `discount-totalAfter`.
   */
  name: FieldName<DiscountFormValues>;
  title: string;
  /** Tell treatments of the same service apart. */
  teeth?: readonly ToothId[];
  before: number;
  currency: string;
  /**
   * Shown whenever it is defined, so pass `undefined` and not 0 when nothing is overpaid.
   */
  excess?: number;
  isTotal?: boolean;
};

function AmountRow({ name, title: what, teeth = NO_TEETH, before, currency, excess, isTotal }: RowProps) {
  const { numberFormatter } = useLocale();
  // An empty text leaves the title as it is; otherwise the numbers follow the name in brackets.
  // The title is used twice: on the screen, and in the hidden label, which adds the old price so
  // that a screen reader tells the inputs apart.
  const numbers = useToothNumbersText(teeth);
  const title = numbers ? `${what} (${numbers})` : what;
  return (
    <FormField<DiscountFormValues, AmountValue>
      name={name}
      label={`${title}، بعد الخصم من ${numberFormatter.format(before)}`}
      isLabelHidden
      helperText={
        excess !== undefined && (
          <Text className="text-warning-700 text-xs">
            {'سيكون مدفوعًا زيادة: '}
            <StyledCurrency amount={excess} currency={currency} size="xs" variant="warning" />
          </Text>
        )
      }
    >
      {({ label, ...bound }) => (
        <View className="flex-row items-center gap-3">
          <Text numberOfLines={2} className={isTotal ? 'flex-1 font-semibold text-sm' : 'flex-1 text-sm'}>
            {title}
          </Text>
          <StyledCurrency amount={before} currency={currency} size="sm" />
          <View className="w-28">
            <MathNumberInput aria-label={label} currency={currency} testID={`discount-${name}`} {...bound} />
          </View>
        </View>
      )}
    </FormField>
  );
}
