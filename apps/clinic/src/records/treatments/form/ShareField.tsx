/*
 * Renders a slider between 0 and 1 whose value is the doctor's part, and below it how that part
 * divides the whole. `ShareField` connects the slider to the form and passes the share that it
 * shows on to `SharedOut`, which derives the clinic's part as the remainder. Since just one number
 * is stored, the two parts cannot disagree. A null share means that nothing is chosen yet, which
 * differs from a share of 0.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { FormField } from '#/components/forms/fieldKit/FormField';
import type { FieldName } from '#/components/forms/fieldKit/fieldName';
import type { AsyncValidator } from '#/components/forms/validators';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { Slider } from '#/components/Slider';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { TreatmentRecord } from './treatmentRecord';

type Money = { amount: number; currency: string };

type Props = {
  name: FieldName<TreatmentRecord>;
  label: string;
  /** The share shown if none is stored; null if the user has to choose one. */
  emptyShare: number | null;
  /**
   * Also gets null or undefined, because a share that is merely shown from `emptyShare` is not in
   * the form.
   */
  validate: AsyncValidator<number | null | undefined>;
  readOnly: boolean;
  /**
   * Called with the new share after it has been handed to the form, when the user moves the
   * slider.
   */
  onChoose: (share: number) => void;
  /** The captions of the doctor's share and of the clinic's. */
  captions: readonly [string, string];
  /** The amount that is shared, if known. */
  price?: Money;
  /** Shown beside the label. */
  children?: ReactNode;
  testID: string;
};

/**
 * Five percentage points, which gives 21 positions from 0 to 1.
 */
const STEP = 0.05;

/** A slider for the doctor's share; the rest is the clinic's. */
export const ShareField = ({
  name,
  label,
  emptyShare,
  validate,
  readOnly,
  onChoose,
  captions,
  price,
  children,
  testID,
}: Props) => {
  const shareText = useShareText();
  return (
    <View className="gap-1">
      <View className="min-h-6 flex-row items-center justify-between gap-2">
        <Text className="font-medium text-sm text-typography-800">{label}</Text>
        {children}
      </View>
      <FormField<TreatmentRecord, number>
        name={name}
        label={label}
        isLabelHidden
        isRequired={emptyShare === null}
        readOnly={readOnly}
        validate={validate}
      >
        {({ value, onChange, onBlur, isReadOnly }) => {
          // `??` rather than `||`, so that a stored share of 0 stays 0. With no value and an
          // `emptyShare` of 0.4, the slider stands at 0.4 while the form's value stays empty.
          const share = value ?? emptyShare;
          return (
            <View>
              <Slider
                label={label}
                value={share}
                valueText={shareText(share)}
                min={0}
                max={1}
                step={STEP}
                isDisabled={isReadOnly}
                onChange={(chosen) => {
                  // The form gets the value first, so that `onBlur` and `onChoose` already run
                  // after the change.
                  onChange(chosen);
                  // Nothing else here reports that the user has left the field, so each choice
                  // counts as leaving it.
                  onBlur();
                  onChoose(chosen);
                }}
                testID={testID}
              />
              <SharedOut share={share} captions={captions} price={price} />
            </View>
          );
        }}
      </FormField>
    </View>
  );
};

const useShareText = () => {
  const { shareFormatter } = useLocale();
  // Tests for null, not for a falsy value, so that a share of 0 is formatted as a number.
  return (share: number | null) => (share === null ? 'لم تُحدَّد' : shareFormatter.format(share));
};

type SharedOutProps = Pick<Props, 'captions' | 'price'> & { share: number | null };

/**
 * The shares of the doctor and of the clinic, below the slider. The captions are shown even before a share is chosen.
 */
const SharedOut = ({ share, captions: [doctor, clinic], price }: SharedOutProps) => {
  const shareText = useShareText();
  // Gives undefined, and so shows nothing, without a price. For a price of 200 and a share of
  // 0.35, the doctor's side shows 70 and the clinic's, with `1 - share`, 130.
  const amountOf = (part: number) =>
    price && <StyledCurrency amount={price.amount * part} currency={price.currency} size="sm" />;
  return (
    <View className={`flex-row ${price ? 'items-start' : 'items-center'}`}>
      <View className="flex-1 items-start">
        <Text className="text-typography-500 text-xs">{doctor}</Text>
        {share !== null && amountOf(share)}
      </View>
      {share === null ? (
        <Text className="pt-1.5 text-sm text-typography-500">{shareText(share)}</Text>
      ) : (
        <View className="flex-row items-center gap-2 pt-1.5">
          <Text className="font-num text-sm">{shareText(share)}</Text>
          <View className="h-4 w-px bg-outline-200" />
          <Text className="font-num text-sm">{shareText(1 - share)}</Text>
        </View>
      )}
      <View className="flex-1 items-end">
        <Text className="text-typography-500 text-xs">{clinic}</Text>
        {share !== null && amountOf(1 - share)}
      </View>
    </View>
  );
};
