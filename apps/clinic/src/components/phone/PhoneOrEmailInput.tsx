/*
 * Renders one text box for a phone number or e-mail address, with an optional button beside it
 * that picks a country. The values belong to the caller: typed text goes out through
 * `onChangeText` and a picked country through `onChangeCountry`, and both come back as props. The
 * picker itself keeps only its search text, which narrows the countries on offer.
 */
import { type Country, listCountries, searchCountries } from '@quorvelane/phone/countryList';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { type Ref, useMemo, useState } from 'react';
import { Pressable, type TextInput, type TextInputProps, View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { withLocalDigits } from '#/library/locale/withLocalDigits';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon } from '../Icon';
import { ComboBox } from '../pickers/ComboBox';
import type { ComboboxItem } from '../pickers/comboboxItem';
import { Text } from '../Text';
import { TextBox } from '../TextBox';

type PickerProps = {
  country: string | null | undefined;
  /**
   * Gets the country's code, such as `SY`, not its calling code.
   */
  onChangeCountry: (country: string) => void;
  isDisabled?: boolean;
  isInvalid?: boolean;
  /**
   * Limits the choice. Undefined offers every listed country, and an empty list only the one
   * already selected.
   */
  countries?: readonly string[];
  testID?: string;
};

/**
 * Shown while no country is selected, or when `country` matches no listed code.
 */
const WHITE_FLAG = '\u{1F3F3}\uFE0F';
/** A flag counts as a left-to-right letter, and would turn the whole text around. */
const RTL_MARK = '\u200f';

/** Picks the country whose calling code a number without one gets. */
export function CountryPickerSlot({ country, onChangeCountry, isDisabled, isInvalid, countries, testID }: PickerProps) {
  const { numberFormatter } = useLocale();
  // Held here because `searchCountries` filters the items below before the combo box gets them.
  const [searched, setSearched] = useState('');
  // The current country stays on offer even if `countries` lacks it; otherwise `selected` would be
  // undefined and the button would show the white flag. A `countries` array made anew on each
  // render defeats the memo.
  const offered = useMemo(
    () => listCountries().filter(({ code }) => countries === undefined || countries.includes(code) || code === country),
    [countries, country],
  );
  const selected = offered.find(({ code }) => code === country);
  // The isolate keeps the plus sign to the left of the digits: within Arabic text, `+963` would
  // otherwise show as `963+`.
  const codeOf = ({ callingCode }: Country) => `\u2066+${withLocalDigits(callingCode, numberFormatter)}\u2069`;
  const toItem = (one: Country): ComboboxItem => ({
    key: one.code,
    textValue: `${RTL_MARK}${one.flag} ${one.name} (${codeOf(one)})`,
  });
  // Empty without a selection, which also leaves the code out of the button.
  const callingCode = selected ? codeOf(selected) : '';
  return (
    <ComboBox
      label="الدولة"
      placeholder="ابحث عن دولة"
      searchPlaceholder="ابحث عن دولة"
      items={searchCountries(offered, searched).map(toItem)}
      inputValue={searched}
      onInputChange={setSearched}
      selectedKey={selected && toItem(selected)}
      onSelectionChange={(item) => item?.key && onChangeCountry(item.key)}
      clearable={false}
      disabled={isDisabled}
      testID={testID}
      renderTrigger={(trigger, { isOpen }) => (
        <Pressable
          {...trigger}
          role="button"
          aria-label={`اختر الدولة ${callingCode}`}
          testID={testID}
          {...{ dataSet: { country: country ?? '' } }}
          className={mergeClasses(
            'h-11 shrink-0 flex-row items-center justify-center gap-1 rounded-md rounded-s-none border border-outline-400 border-s-0 bg-background-0 px-2',
            isOpen && 'border-primary-600',
            isInvalid && 'border-error-600',
            isDisabled && 'border-outline-200 bg-background-100',
          )}
        >
          <Text aria-hidden>{selected?.flag ?? WHITE_FLAG}</Text>
          {callingCode ? <Text className="text-sm text-typography-700">{callingCode}</Text> : null}
          <Icon as={isOpen ? ChevronUp : ChevronDown} className="size-4 text-typography-600" />
        </Pressable>
      )}
    />
  );
}

type Props = Pick<TextInputProps, 'onBlur' | 'placeholder' | 'autoFocus' | 'testID'> & {
  ref?: Ref<TextInput>;
  /**
   * Becomes the `aria-label`; this component draws no visible label itself.
   */
  label?: string;
  value: string;
  onChangeText: (text: string) => void;
  isInvalid?: boolean;
  isDisabled?: boolean;
  /**
   * Has no effect without `onChangeCountry`.
   */
  showCountryPicker?: boolean;
  countries?: readonly string[];
  country?: string | null;
  onChangeCountry?: (country: string) => void;
  /**
   * Spread last, so these win over the other props of the text box, including `value`,
   * `onChangeText` and the merged `className`.
   */
  inputProps?: TextInputProps;
};

/** An input for a phone number or an e-mail address; the caller finds out which was typed. */
export function PhoneOrEmailInput({
  label,
  isInvalid = false,
  isDisabled = false,
  showCountryPicker = false,
  countries,
  country,
  onChangeCountry,
  inputProps,
  testID,
  ...field
}: Props) {
  return (
    <View className="flex flex-row">
      <TextBox
        aria-label={label}
        isInvalid={isInvalid}
        isDisabled={isDisabled}
        isLeftToRight
        testID={testID}
        className={mergeClasses(
          'min-w-0 shrink grow',
          // In browsers, the input is left to right, so that its logical end is on the other side.
          showCountryPicker && 'native:rounded-e-none web:rounded-l-none',
        )}
        {...field}
        {...inputProps}
      />
      {showCountryPicker && onChangeCountry && (
        <CountryPickerSlot
          {...{ country, onChangeCountry, isDisabled, isInvalid, countries }}
          testID={testID ? `${testID}-country-picker` : 'country-picker'}
        />
      )}
    </View>
  );
}
