/*
 * Binds inputs other than plain text to a form: numbers, arithmetic, checkboxes, colours,
 * currencies and choices. Each field wraps its input in `FormField` and translates between the
 * form's value and what the input expects, above all where nothing has been entered yet. The two
 * number fields also split their props with `splitFieldProps`, so that a caller can set the
 * input's own options.
 */
import { MAX_AMOUNT } from '@quorvelane/domain/tables';
import { useForm } from 'react-final-form';
import { Checkbox } from '#/components/Checkbox';
import { ColorPicker } from '#/components/ColorPicker';
import { CurrencySelect } from '#/components/money/CurrencySelect';
import { MathNumberInput } from '#/components/money/MathNumberInput';
import { NumberInput } from '#/components/NumberInput';
import { RadioGroup } from '#/components/RadioGroup';
import { type AmountValue, evaluateExpression, NEGATIVE_AMOUNT_ERROR } from '#/utils/evaluateExpression';
import { composeValidatorsSync, isBlank, type Validator } from '../validators';
import { type FieldProps, FormField } from './FormField';
import { splitFieldProps } from './textFields';

/**
 * The props that a caller may still set on the wrapped component: its own, without those that the
 * field supplies.
 */
type Extra<Component, Bound extends string> = Component extends (props: infer Given) => unknown
  ? Omit<Given, Bound | 'label' | 'onChange' | 'value'>
  : never;

type NumberProps<Values> = FieldProps<Values> &
  Extra<typeof NumberInput, 'isInvalid' | 'isReadOnly'> & {
    /** Shows an error at once, not only on blur. */
    markTouchedOnChange?: boolean;
  };

/**
 * Blank is tested before `Number`, which would turn null or '' into 0. A stored "12" is shown as
 * 12.
 */
export function NumberInputField<Values>({ markTouchedOnChange = false, ...props }: NumberProps<Values>) {
  const { field, rest } = splitFieldProps(props);
  const form = useForm();
  return (
    <FormField<Values, number | string> {...field}>
      {({ value, onChange, onFocus, ...bound }) => (
        <NumberInput
          {...rest}
          {...bound}
          value={isBlank(value) ? null : Number(value)}
          onChange={(number) => {
            onChange(number);
            // Marks the field as touched and no longer active. Together with the change just made,
            // that is what `dueErrorOf` requires before it returns an error. The input itself
            // keeps the focus.
            if (markTouchedOnChange) form.blur(field.name as never);
          }}
        />
      )}
    </FormField>
  );
}

const EXPRESSION_ERROR = 'الصيغة غير صحيحة.';
const HUGE_AMOUNT_ERROR = 'المبلغ أكبر من المسموح';

/** Refuses invalid arithmetic, and results below 0 or above the server's limit. */
export const checkExpression: Validator<AmountValue> = (value) => {
  // An empty amount passes; whether one is required is for another validator to say.
  if (isBlank(value)) return undefined;
  const result = typeof value === 'number' ? value : evaluateExpression(value ?? '');
  // Has to come before the comparisons: NaN is neither above the limit nor below 0 and would pass
  // both.
  if (result === undefined || !Number.isFinite(result)) return EXPRESSION_ERROR;
  // Both bounds are allowed themselves: 0 and exactly `MAX_AMOUNT` pass, while "50-100" gives -50
  // and is refused.
  if (result > MAX_AMOUNT) return HUGE_AMOUNT_ERROR;
  return result < 0 ? NEGATIVE_AMOUNT_ERROR : undefined;
};

type MathProps<Values> = FieldProps<Values> & Extra<typeof MathNumberInput, 'isInvalid' | 'isReadOnly'>;

/** A number that may be typed as arithmetic, such as "100+50". */
export function MathNumberInputField<Values>(props: MathProps<Values>) {
  // `field` has a `validate` key even if the caller gave none, so the composed validator must
  // follow the spread, or the arithmetic would go unchecked.
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<Values, AmountValue>
      {...field}
      validate={composeValidatorsSync(field.validate as Validator<AmountValue>, checkExpression)}
    >
      {({ label, ...bound }) => <MathNumberInput aria-label={label} {...rest} {...bound} />}
    </FormField>
  );
}

/**
 * The checkbox draws the label itself, so the one of `FormField` is hidden. A value that was never
 * set shows as unchecked.
 */
export function CheckboxField<Values>({ testID, ...field }: FieldProps<Values> & { testID?: string }) {
  return (
    <FormField<Values, boolean> {...field} isLabelHidden>
      {({ value, onChange, onBlur, isReadOnly, label }) => (
        <Checkbox
          label={label}
          isChecked={Boolean(value)}
          isDisabled={isReadOnly}
          onChange={onChange}
          onBlur={onBlur}
          testID={testID}
        />
      )}
    </FormField>
  );
}

/**
 * `isValidatable` follows the spread, so a caller can't turn it on. Either read-only or `disabled`
 * is enough to lock the picker.
 */
export const ColorPickerField = <Values,>({ disabled, ...field }: FieldProps<Values> & { disabled?: boolean }) => (
  <FormField<Values, string> {...field} isValidatable={false}>
    {({ value, onChange, isReadOnly }) => (
      <ColorPicker value={value} onChange={onChange} disabled={isReadOnly || disabled} />
    )}
  </FormField>
);

export const CurrencySelectField = <Values,>(field: FieldProps<Values>) => (
  <FormField<Values, string> {...field}>
    {({ value, onChange, isReadOnly }) => (
      <CurrencySelect value={value ?? ''} onChange={onChange} isReadOnly={isReadOnly} />
    )}
  </FormField>
);

type RadioProps<Values> = FieldProps<Values> & {
  options: readonly { value: string; label: string; isDisabled?: boolean }[];
  /**
   * Disables all options at once; a single one can be disabled in `options`.
   */
  isDisabled?: boolean;
  testID?: string;
};

/**
 * An option is disabled if the group, the read-only state or the option itself says so. A null
 * value becomes undefined, which leaves no option chosen.
 */
export const RadioGroupField = <Values,>({ options, isDisabled = false, testID, ...field }: RadioProps<Values>) => (
  <FormField<Values, string> {...field}>
    {({ value, onChange, isReadOnly, isInvalid, label }) => (
      <RadioGroup
        label={label}
        isInvalid={isInvalid}
        value={value ?? undefined}
        onChange={onChange}
        options={options.map((option) => ({
          ...option,
          isDisabled: isDisabled || isReadOnly || option.isDisabled,
        }))}
        testID={testID}
      />
    )}
  </FormField>
);
