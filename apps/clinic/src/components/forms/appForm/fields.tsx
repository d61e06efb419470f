/*
 * Connects plain inputs to the form library. A field component takes its value from the
 * surrounding field's context: `useBound` draws a `FieldShell` and hands the input a `Bound`, with
 * the value, the way to change it and its state. `splitShell` first divides the props between
 * shell and input, and adapters such as `textProps`, `chosen` and `chosenDate` translate a `Bound`
 * into the props of one kind of input. `useAppForm` registers all exports as field components, so
 * a helper should be exported only if it is one.
 */
import {
  ARABIC_SPEAKING_COUNTRIES,
  DEFAULT_PHONE_COUNTRY,
  detectCountryFromPhone,
  examplePhoneNumber,
  movePhoneToCountry,
  toInternationalPhone,
} from '@quorvelane/phone/phoneNumbers';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { Checkbox } from '#/components/Checkbox';
import { CheckboxTile } from '#/components/CheckboxTile';
import { PlainDatePicker, PlainDateTimePicker } from '#/components/dates/pickers';
import type { IconComponent } from '#/components/Icon';
import { NumberInput } from '#/components/NumberInput';
import { PhoneOrEmailInput } from '#/components/phone/PhoneOrEmailInput';
import { ComboBox, MultiComboBox } from '#/components/pickers/ComboBox';
import type { ComboboxItem, Searchable } from '#/components/pickers/comboboxItem';
import { Select } from '#/components/pickers/Select';
import { RadioGroup } from '#/components/RadioGroup';
import { keepGroupsInOrder, PasswordBox, TextBox, type TextBoxProps } from '#/components/TextBox';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import { withLocalDigits } from '#/library/locale/withLocalDigits';
import { mergeClasses } from '#/utils/mergeClasses';
import type { PlainDate, PlainDateTime, Tense } from '#/utils/plainDates';
import { itemOfKey, itemsOfKeys, keysOf } from '../keyedItems';
import { useFieldContext } from './contexts';
import { FieldShell, type ShellProps } from './FieldShell';

/**
 * What an input gets from the field around it. `value` can be null or undefined, so each component
 * decides what its input shows as empty.
 */
type Bound<Value> = {
  value: Value | null | undefined;
  write: (value: Value) => void;
  leave: () => void;
  isInvalid: boolean;
  isDisabled: boolean;
  isReadOnly: boolean;
  label: string;
};

/** Binds an input to the field around it. */
function useBound<Value>(shell: ShellProps, draw: (bound: Bound<Value>) => ReactNode) {
  const field = useFieldContext<Value>();
  return (
    <FieldShell {...shell}>
      {({ isInvalid }) =>
        draw({
          value: field.state.value,
          // While the form is being saved, changes are ignored: it closes afterwards, and they would be lost.
          write: (value) => {
            // The state is read when the change arrives, not when the input was drawn, so a
            // handler from an earlier render is stopped too.
            if (!field.form.state.isSubmitting) field.handleChange(value);
          },
          leave: field.handleBlur,
          isInvalid,
          isDisabled: shell.isDisabled ?? false,
          isReadOnly: shell.isReadOnly ?? false,
          label: shell.label ?? '',
        })
      }
    </FieldShell>
  );
}

/**
 * Takes the shell's props out of those for the input: `{ label, isDisabled, placeholder }` becomes
 * a shell with the first two and a rest with `placeholder`. The input then gets its label and
 * state from `Bound` alone. The cast hides omissions: a new member of `ShellProps` must be listed
 * here too, or it ends up in `rest` although the type denies it.
 */
const splitShell = <Rest extends object>({
  label,
  helperText,
  isRequired,
  isOptional,
  isDisabled,
  isReadOnly,
  messageClassName,
  ...rest
}: ShellProps & Rest) => ({
  shell: { label, helperText, isRequired, isOptional, isDisabled, isReadOnly, messageClassName },
  rest: rest as unknown as Omit<Rest, keyof ShellProps>,
});

/**
 * Spread after the caller's props, so the form's value and handlers win over props of the same
 * name. A missing value becomes an empty string, which keeps the input controlled.
 */
const textProps = ({ value, write, leave, label, ...state }: Bound<string>) => ({
  value: value ?? '',
  onChangeText: write,
  onBlur: leave,
  // Without a label, the field keeps the `aria-label` that it was given.
  ...(label ? { 'aria-label': label } : undefined),
  ...state,
});

/**
 * `value` and `isInvalid` are left out because the form supplies them.
 */
type TextProps = ShellProps & Omit<TextBoxProps, keyof ShellProps | 'value' | 'isInvalid'> & { icon?: IconComponent };

export function TextField(props: TextProps) {
  const { shell, rest } = splitShell(props);
  return useBound<string>(shell, (bound) => <TextBox {...rest} {...textProps(bound)} />);
}

export const TextAreaField = (props: TextProps) => <TextField {...props} multiline />;

export function PasswordField({ allowRevealingPassword, ...props }: TextProps & { allowRevealingPassword?: boolean }) {
  const { shell, rest } = splitShell(props);
  return useBound<string>(shell, (bound) => (
    <PasswordBox {...rest} {...textProps(bound)} allowRevealingPassword={allowRevealingPassword} />
  ));
}

/**
 * The checkbox draws the label itself, so the label is kept from the shell, which would otherwise
 * have it as well.
 */
export function CheckboxField({ label = '', testID, messageClassName, ...shell }: ShellProps & { testID?: string }) {
  const message = mergeClasses('ps-7', messageClassName);
  return useBound<boolean>({ ...shell, messageClassName: message }, ({ value, write, isDisabled }) => (
    <Checkbox label={label} isChecked={Boolean(value)} isDisabled={isDisabled} onChange={write} testID={testID} />
  ));
}

type GroupOption = {
  value: string;
  label: string;
  /**
   * Description, note and tone appear on tiles only; the list variant drops them.
   */
  description?: string;
  note?: string;
  noteTone?: 'muted' | 'error';
  isDisabled?: boolean;
  testID?: string;
};
type GroupProps = ShellProps & { options: readonly GroupOption[]; columns?: number; variant?: 'list' | 'tile' };

/** A group of checkboxes. The values are kept in the order of the options. */
export function CheckboxGroupField({ options, columns = 1, variant = 'list', ...shell }: GroupProps) {
  const messageClassName = variant === 'list' ? 'ps-7' : undefined;
  return useBound<string[]>({ ...shell, messageClassName }, ({ value, write, isDisabled }) => {
    const ticked = value ?? [];
    // Rebuilds the whole value from the options instead of adding to the old one. With options a,
    // b, c and c ticked, ticking a gives [a, c], not [c, a]. A stored value that no option has is
    // dropped at the first change, while a ticked option that is disabled keeps its tick when
    // others change.
    const toggle = (changed: string, isTicked: boolean) =>
      write(
        options
          .map((option) => option.value)
          .filter((other) => (other === changed ? isTicked : ticked.includes(other))),
      );
    return (
      <View className={columns === 2 ? 'flex-row flex-wrap gap-y-2' : 'gap-2'}>
        {options.map(({ label, description, note, noteTone, ...option }) => {
          // Shared by both variants. An option is disabled if either the whole field or the option
          // itself is.
          const box = {
            isChecked: ticked.includes(option.value),
            isDisabled: isDisabled || option.isDisabled,
            onChange: (isTicked: boolean) => toggle(option.value, isTicked),
            testID: option.testID,
          };
          return (
            <View key={option.value} className={columns === 2 ? 'w-1/2 px-1' : undefined}>
              {variant === 'tile' ? (
                <CheckboxTile value={option.value} title={label} {...{ description, note, noteTone }} {...box} />
              ) : (
                <Checkbox label={label} {...box} />
              )}
            </View>
          );
        })}
      </View>
    );
  });
}

type RadioProps = ShellProps & { options: readonly { value: string; label: string; testID?: string }[] };

export function RadioGroupField({ options, ...shell }: RadioProps) {
  // An empty string means that nothing is chosen, and is passed on as undefined. The field's
  // disabled state is copied into each option.
  return useBound<string>(shell, ({ value, write, isDisabled, label }) => (
    <RadioGroup
      label={label}
      value={value || undefined}
      onChange={write}
      options={options.map((option) => ({ ...option, isDisabled }))}
    />
  ));
}

type ListProps = ShellProps & {
  items: readonly ComboboxItem[];
  placeholder?: string;
  testID?: string;
  clearable?: boolean;
};
/**
 * The searched text belongs to the caller, who supplies the items to match; the form holds only
 * what was chosen.
 */
type SearchedProps = ListProps & {
  inputValue: string;
  onInputChange: (text: string) => void;
  loadingState?: 'filtering' | 'idle';
  /** Why the items could not be read. */
  error?: unknown;
};

/**
 * Translates between the form, which stores only a key, and the lists, which work with whole
 * items. The key is looked up among the current items at each render.
 */
const chosen = (
  items: readonly ComboboxItem[],
  { value, write, leave, isDisabled, isInvalid, label }: Bound<string | null>,
) => ({
  items,
  label,
  isInvalid,
  disabled: isDisabled,
  selectedKey: itemOfKey(items, value),
  // Choosing also counts as leaving the field. The value must be written first, or validation on
  // blur would judge the old one. Clearing the choice stores null, not undefined.
  onSelectionChange: (item: ComboboxItem | null) => {
    write(item?.key ?? null);
    leave();
  },
});

export function SelectField(props: ListProps & { searchable?: Searchable }) {
  const { shell, rest } = splitShell(props);
  return useBound<string | null>(shell, (bound) => <Select {...rest} {...chosen(rest.items, bound)} />);
}

export function ComboboxField(props: SearchedProps) {
  const { shell, rest } = splitShell(props);
  return useBound<string | null>(shell, (bound) => <ComboBox {...rest} {...chosen(rest.items, bound)} />);
}

export function MultiComboboxField(props: SearchedProps) {
  const { shell, rest } = splitShell(props);
  return useBound<(string | null)[]>(shell, ({ value, write, leave, isDisabled, isInvalid, label }) => (
    <MultiComboBox
      {...rest}
      label={label}
      isInvalid={isInvalid}
      disabled={isDisabled}
      selectedKeys={itemsOfKeys(rest.items, value)}
      onSelectionChange={(items) => {
        // Only the keys are stored, and again before `leave`, so that validation on blur sees the
        // new selection.
        write(keysOf(items));
        leave();
      }}
    />
  ));
}

type NumberProps = ShellProps & {
  min?: number;
  max?: number;
  unit?: string;
  longPressStep?: number;
  testID?: string;
};

export function NumberField(props: NumberProps) {
  const { shell, rest } = splitShell(props);
  // `leave` is taken out so that the rest can be spread onto the input. A missing number becomes
  // null, while 0 stays 0.
  return useBound<number | null>(shell, ({ value, write, leave: _, ...bound }) => (
    <NumberInput {...rest} {...bound} value={value ?? null} onChange={write} />
  ));
}

type DateProps = ShellProps & { tense?: Tense; isClearable?: boolean; testID?: string };

/** A typed text that is no date stays in the form as it is: the form's schema refuses it. */
const chosenDate = <Value,>({ value, write, leave: _, ...bound }: Bound<Value | null>) => ({
  ...bound,
  value: typeof value === 'string' ? null : (value ?? null),
  onChange: write,
  // The cast puts a string where a date is expected. At the next render `value` finds that string
  // and gives the picker null, while the form still holds the text, so an unreadable entry isn't
  // mistaken for an empty one. This relies on real dates not being strings.
  onUnreadable: (typed: string) => write(typed as Value),
});

export function PlainDateField(props: DateProps) {
  const { shell, rest } = splitShell(props);
  return useBound<PlainDate | null>(shell, (bound) => <PlainDatePicker {...rest} {...chosenDate(bound)} />);
}

export function PlainDateTimeField(props: DateProps) {
  const { shell, rest } = splitShell(props);
  return useBound<PlainDateTime | null>(shell, (bound) => <PlainDateTimePicker {...rest} {...chosenDate(bound)} />);
}

type PhoneProps = ShellProps & {
  placeholder?: string;
  autoFocus?: boolean;
  testID?: string;
  initialCountry?: string;
  countries?: readonly string[];
};

/** A phone number, stored with its calling code; the country is always that of the code. */
export function PhoneField({ initialCountry, countries = ARABIC_SPEAKING_COUNTRIES, ...props }: PhoneProps) {
  const { shell, rest } = splitShell(props);
  const home = useHomeCountry();
  const { numberFormatter } = useLocale();
  // Only the first render uses this order of preference; if `initialCountry` or the home country
  // changes later, the chosen country stays.
  const [country, setCountry] = useState<string>(initialCountry ?? home ?? DEFAULT_PHONE_COUNTRY);
  // Read here as well as in `useBound`, since the text and the country must be known before the
  // input is drawn.
  const stored = useFieldContext<string | undefined>().state.value ?? '';
  // The form has the whole number while it is typed: on phones, a press on "save" doesn't blur the field.
  const [draft, setDraft] = useState<{ text: string; number: string }>();
  // The typed text is shown only while the form still holds the number made from it. If the form
  // is reset, the country is changed or a change is ignored during saving, the two differ and the
  // stored number is shown instead. No effect is needed to discard an outdated draft.
  const text = draft?.number === stored ? draft.text : withLocalDigits(stored, numberFormatter);
  // Without a plus sign the text has no calling code to go by, so the chosen country stands.
  const detected = text.includes('+') ? detectCountryFromPhone(text, country) : undefined;
  // Setting state while rendering makes React render again at once, before the old country can be
  // seen. The comparison ends the repetition, provided that detection returns the same country
  // when it is given that country.
  if (detected && detected !== country) setCountry(detected);
  return useBound<string>(shell, ({ write, leave, isInvalid, isDisabled, label }) => (
    <PhoneOrEmailInput
      placeholder={keepGroupsInOrder(withLocalDigits(examplePhoneNumber(country).national, numberFormatter))}
      {...rest}
      label={label}
      value={text}
      onChangeText={(typed) => {
        // Blank text skips the conversion, so an emptied field is stored as an empty string.
        const number = typed.trim() ? toInternationalPhone(typed, country) : typed;
        // The draft and the form must get the same number, or the text would be replaced by the
        // stored number while somebody types.
        setDraft({ text: typed, number });
        write(number);
      }}
      onBlur={() => {
        // Without the draft, the stored number is shown from now on. `text` is still what this
        // render showed, so it can be converted once more, and this must happen before `leave`,
        // whose validation should see the final number.
        setDraft(undefined);
        if (text.trim()) write(toInternationalPhone(text, country));
        leave();
      }}
      isInvalid={isInvalid}
      isDisabled={isDisabled}
      showCountryPicker
      countries={countries}
      country={country}
      onChangeCountry={(chosen) => {
        // Both steps are needed: if the number kept its old calling code, the detection above
        // would switch the country back at the next render.
        setCountry(chosen);
        if (text.trim()) write(movePhoneToCountry(text, country, chosen));
      }}
      inputProps={{ autoComplete: 'tel', keyboardType: 'phone-pad' }}
    />
  ));
}
