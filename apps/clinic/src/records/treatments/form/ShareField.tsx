import type { ReactNode } from 'react';
import { View } from 'react-native';
import { FormField } from '#/components/forms/fieldKit/FormField';
import type { FieldName } from '#/components/forms/fieldKit/fieldName';
import type { Validator } from '#/components/forms/validators';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { Slider } from '#/components/Slider';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { TreatmentRecord } from './treatmentRecord';

type Money = { amount: number; currency: string };

type Props = {
  name: FieldName<TreatmentRecord>;
  label: string;
  /** The share of a treatment that has none stored; null where it has to be chosen. */
  emptyShare: number | null;
  validate: Validator<number | null | undefined>;
  readOnly: boolean;
  onChoose: (share: number) => void;
  /** What is shared out, where it is known. */
  price?: Money;
  /** Stands beside the label. */
  children?: ReactNode;
  testID: string;
};

const STEP = 0.05;

/** How much of something is the doctor's; the rest is the clinic's. */
export const ShareField = ({
  name,
  label,
  emptyShare,
  validate,
  readOnly,
  onChoose,
  price,
  children,
  testID,
}: Props) => (
  <View className="gap-1">
    <View className="min-h-6 flex-row items-center justify-between gap-2">
      <Text className="font-medium text-sm text-typography-800">{label}</Text>
      {children}
    </View>
    <FormField<TreatmentRecord, number> name={name} label={label} isLabelHidden readOnly={readOnly} validate={validate}>
      {({ value, onChange, onBlur, isReadOnly }) => {
        const share = value ?? emptyShare;
        return (
          <View>
            <Slider
              label={label}
              value={share}
              min={0}
              max={1}
              step={STEP}
              isDisabled={isReadOnly}
              onChange={(chosen) => {
                onChange(chosen);
                onBlur();
                onChoose(chosen);
              }}
              testID={testID}
            />
            {share === null ? (
              <Text className="pt-1.5 text-center text-sm text-typography-500">لم تُحدَّد</Text>
            ) : (
              <SharedOut share={share} price={price} />
            )}
          </View>
        );
      }}
    </FormField>
  </View>
);

const SharedOut = ({ share, price }: { share: number; price?: Money }) => {
  const { shareFormatter } = useLocale();
  const rest = 1 - share;
  return (
    <View className="flex-row items-start">
      <View className="flex-1 items-start">{price && <Part owner="للطبيب" {...price} share={share} />}</View>
      <View className="flex-row items-center gap-2 pt-1.5">
        <Text className="font-num text-sm">{shareFormatter.format(share)}</Text>
        <View className="h-4 w-px bg-outline-200" />
        <Text className="font-num text-sm">{shareFormatter.format(rest)}</Text>
      </View>
      <View className="flex-1 items-end">{price && <Part owner="للعيادة" {...price} share={rest} isLast />}</View>
    </View>
  );
};

const Part = ({ owner, amount, currency, share, isLast }: Money & { owner: string; share: number; isLast?: true }) => (
  <View className={isLast && 'items-end'}>
    <Text className="text-typography-500 text-xs">{owner}</Text>
    <StyledCurrency amount={amount * share} currency={currency} size="sm" />
  </View>
);
