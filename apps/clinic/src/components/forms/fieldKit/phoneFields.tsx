/*
 * Form fields for phone numbers: one that holds a single text, and one that holds a list of texts
 * under one form name. Both draw the same text box, which hands on what is typed and rewrites it
 * for display once the box is left. Reading, formatting and checking all use the country from
 * `useHomeCountry`, so a number without a country code is understood the same way on the screen
 * and in validation. The list is validated as a whole, with errors at the same positions as the
 * numbers.
 */
import { isolateLtr } from '@quorvelane/domain/arabic';
import { examplePhoneNumber, formatPhoneOrThrow, readPhoneNumbers } from '@quorvelane/phone/phoneNumbers';
import Plus from 'lucide-react-native/icons/plus';
import Trash from 'lucide-react-native/icons/trash-2';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { fieldButton, fieldButtonKeys } from '#/components/fieldButton';
import { IconButton } from '#/components/IconButton';
import { keepGroupsInOrder, type TextBoxProps } from '#/components/TextBox';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import { withLocalDigits } from '#/library/locale/withLocalDigits';
import { mergeClasses } from '#/utils/mergeClasses';
import {
  composeValidatorsSync,
  INVALID_PHONE_ERROR,
  REQUIRED_ERROR,
  required,
  validateMobilePhone,
  validatePhoneNumber,
  validatePhoneNumberType,
} from '../validators';
import type { FormValues } from './EnhancedForm';
import { type BoundField, type FieldProps, FormField } from './FormField';
import type { FieldName } from './fieldName';
import { OrderlyTextBox } from './textFields';
import { useIsSubmitting } from './useIsSubmitting';
import { useKeptFieldArray } from './useKeptField';

const exampleOf = (country: string | null, write: (number: string) => string) => {
  const { national, international } = examplePhoneNumber(country);
  // `write` runs first, so grouping and isolation act on the digits that the locale shows. Each
  // number is isolated by itself, since the sentence around both runs from right to left.
  const [atHome, abroad] = [national, international].map((number) => isolateLtr(keepGroupsInOrder(write(number))));
  return `مثال: ${atHome} أو ${abroad}`;
};

/** Formats the phone number, or both if two were typed into one field. */
const format = (text: string, country: string | null) => {
  // Two numbers in one text come out as "first / second". If none can be read, the join gives an
  // empty string and the text is returned unchanged, so that it stays visible and can be
  // corrected.
  const numbers = readPhoneNumbers(text, country);
  return numbers.map((number) => formatPhoneOrThrow(number, country)).join(' / ') || text;
};

type BoxProps = BoundField<string> & Pick<TextBoxProps, 'ref' | 'testID' | 'autoComplete' | 'autoFocus'>;

/**
 * `autoComplete` stands before the spread, so a caller can replace it, as the single field does
 * with "tel". What follows the spread, such as the keyboard and the direction, is fixed for all
 * phone boxes.
 */
function PhoneBox(bound: BoxProps) {
  const country = useHomeCountry();
  const { numberFormatter } = useLocale();
  // For display alone: neither the placeholder nor the result of `putInOrder` is passed to
  // `onChange`.
  const write = (number: string) => withLocalDigits(number, numberFormatter);
  return (
    <OrderlyTextBox
      autoComplete="off"
      {...bound}
      putInOrder={(text) => write(format(text, country))}
      placeholder={exampleOf(country, write)}
      keyboardType="phone-pad"
      isLeftToRight
      className={mergeClasses('min-w-0 flex-1', bound.value && 'text-left font-num')}
    />
  );
}

/**
 * `validate` is left out because the component sets its own after spreading the other props, which
 * would silently drop a caller's.
 */
type SinglePhoneProps<Values> = Omit<FieldProps<Values>, 'name' | 'validate'> &
  Pick<BoxProps, 'autoFocus' | 'testID'> & {
    name?: FieldName<Values>;
    /** Codes are sent to it, which no fixed line receives. */
    isMobile?: boolean;
  };

/** One phone number. Without a country code, it is of the clinic's country. */
export function PhoneNumberField<Values>({
  name = 'phoneNumber' as FieldName<Values>,
  isMobile = false,
  autoFocus,
  testID,
  ...field
}: SinglePhoneProps<Values>) {
  const country = useHomeCountry();
  // Both are factories that take the country and return the validator, so either one fits into the
  // composition below.
  const checkType = isMobile ? validateMobilePhone : validatePhoneNumberType;
  return (
    <FormField<Values, string>
      name={name}
      {...field}
      validate={composeValidatorsSync(required, validatePhoneNumber(country), checkType(country))}
    >
      {(bound) => (
        <View className="flex-row">
          <PhoneBox {...bound} autoComplete="tel" autoFocus={autoFocus} testID={testID} />
        </View>
      )}
    </FormField>
  );
}

type ArrayProps<Values> = {
  name?: FieldName<Values>;
  label?: string;
  /** Numbers can be added and removed. */
  multiple?: boolean;
  /** How many numbers are shown without `multiple`. */
  maxFields?: number;
  optional?: boolean;
  /**
   * Also hides the buttons for adding and removing, even with `multiple`.
   */
  readOnly?: boolean;
  /** The helper text of the number with this name in the form. */
  helperOf?: (name: string) => ReactNode;
  /**
   * Each box appends its index: "phone" becomes "phone-0", "phone-1" and so on.
   */
  testID?: string;
};

/**
 * Null, undefined and text of nothing but spaces count as empty.
 */
const isEmpty = (phone: string | null | undefined) => !phone?.trim();

type ListRules = {
  optional?: boolean;
  country?: string | null;
  /** The stored numbers. They are valid as they are: an imported one that can't be parsed must not prevent saving. */
  known?: readonly (string | null | undefined)[] | null;
};

/** The errors of a list of numbers. If all are empty, the first has the error; else none of the empty ones. */
export const validatePhoneList = (
  phones: readonly (string | null | undefined)[] | null | undefined,
  { optional = false, country, known = [] }: ListRules = {},
) => {
  const checkType = validatePhoneNumberType(country);
  const check = (text: string) => {
    // One text may hold two numbers. Each is checked, and the first error found stands for the
    // whole text. A text without any readable number is invalid, rather than passing because there
    // was nothing to check.
    const numbers = readPhoneNumbers(text, country);
    return numbers.length === 0 ? INVALID_PHONE_ERROR : numbers.map((number) => checkType(number)).find(Boolean);
  };
  // Judged over the whole list, before the single entries: ['', ''] gives the error at index 0
  // alone, while an empty entry beside a filled one gives none.
  const isMissing = !optional && (phones ?? []).every(isEmpty);
  const errors = (phones ?? []).map((phone, index) => {
    // `known` is compared by exact text, so a stored number is checked again as soon as one
    // character of it differs.
    if (phone && !isEmpty(phone)) return known?.includes(phone) ? undefined : check(phone);
    return isMissing && index === 0 ? REQUIRED_ERROR : undefined;
  });
  // An array is truthy even if it holds nothing but undefined, so a list without errors must
  // become undefined itself.
  return errors.some(Boolean) ? errors : undefined;
};

/** A person's phone numbers; the first is the main one. */
export function PhoneNumberArrayField<Values>({
  name = 'phone_numbers' as FieldName<Values>,
  label = 'رقم الهاتف',
  multiple = false,
  maxFields = 1,
  optional = false,
  readOnly = false,
  helperOf,
  testID,
}: ArrayProps<Values>) {
  const country = useHomeCountry();
  // `meta.initial` is the list that the form started with. Its numbers are passed as `known` and
  // so are accepted as they stand.
  const { fields } = useKeptFieldArray<Values>(name, {
    validate: (phones: string[] | undefined, _all, meta) =>
      validatePhoneList(phones, { optional, country, known: meta?.initial }),
  });
  // Without `multiple`, numbers beyond `maxFields` get no box, but they stay in the form's value.
  // Of three stored numbers with a `maxFields` of 2, two are shown and the third is kept.
  const shown = multiple ? (fields.length ?? 0) : Math.min(fields.length ?? 0, maxFields);
  const canChange = multiple && !readOnly;
  const isSubmitting = useIsSubmitting();
  // Shared by the button and the keyboard handling. The new entry is empty, which causes no error
  // as long as another number is filled in.
  const add = () => fields.push('');
  return (
    <View {...fieldButtonKeys(add, !canChange || isSubmitting)}>
      {fields.map((entry, index) =>
        index < shown ? (
          <FormField<FormValues, string>
            key={entry}
            name={entry}
            label={label}
            isLabelHidden={index > 0}
            isOptional={optional}
            readOnly={readOnly}
            helperText={helperOf?.(entry)}
          >
            {(bound) => (
              <View className="flex-row items-center gap-1">
                <PhoneBox {...bound} testID={testID && `${testID}-${index}`} />
                {canChange && shown > 1 && (
                  <IconButton
                    icon={Trash}
                    label="حذف رقم الهاتف"
                    // Tab leads to the next field. An emptied number isn't stored, either.
                    tabIndex={-1}
                    disabled={isSubmitting}
                    onPress={() => fields.remove(index)}
                  />
                )}
              </View>
            )}
          </FormField>
        ) : null,
      )}
      {canChange && (
        <Button
          {...fieldButton}
          size="sm"
          variant="link"
          className="-mt-2 mb-2 self-start px-0"
          isDisabled={isSubmitting}
          onPress={add}
        >
          <ButtonIcon as={Plus} />
          <ButtonText>إضافة رقم هاتف آخر</ButtonText>
        </Button>
      )}
    </View>
  );
}
