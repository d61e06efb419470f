/*
 * Lets the user choose the currencies of a report, or one currency for a plain field. The report's
 * button resolves the options, sums up the current choice and hands everything to the content of
 * the layer it opens. There, radios and checkboxes all go through one reporting function, which
 * sends the codes and the conversion flag together. No component here keeps the choice in state:
 * the caller owns value and flag, and must pass the reported ones back for a choice to show.
 */
import ArrowRightLeft from 'lucide-react-native/icons/arrow-right-left';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import Coins from 'lucide-react-native/icons/coins';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Button, ButtonIcon, type ButtonProps, ButtonText } from '../Button';
import { Checkbox } from '../Checkbox';
import { ResponsiveLayer } from '../layers/ResponsiveLayer';
import { NoticeBox } from '../NoticeBox';
import { Select } from '../pickers/Select';
import { RadioGroup } from '../RadioGroup';
import {
  buildCurrencySelectItems,
  type CurrencyOption,
  useCurrencyFormatters,
  useDefaultCurrencyOptions,
} from './currencyOptions';

/** Whether amounts are converted into one currency: "forced" always does, "allowed" lets the user decide. */
export type ConversionMode = 'disallowed' | 'allowed' | 'forced';

type ContentProps = {
  value: string | readonly string[];
  /**
   * Gets a list only for a multiple choice without conversion; in every other case a single code,
   * empty if none is chosen.
   */
  onChange?: (value: string | string[], options: { convertOtherCurrencies: boolean }) => void;
  options?: readonly CurrencyOption[];
  multiple?: boolean;
  conversionMode?: ConversionMode;
  convertOtherCurrencies?: boolean;
  isDisabled?: boolean;
  isReadOnly?: boolean;
  isOptionDisabled?: (option: CurrencyOption) => boolean;
};

/**
 * Turns either form into a new list and drops empty codes, so an empty value means nothing chosen
 * rather than one nameless currency.
 */
const listOf = (value: string | readonly string[]) =>
  (typeof value === 'string' ? [value] : [...value]).filter(Boolean);

/** The content of `CurrencySelectV2`: which currencies a report shows, and whether the others are converted. */
export function CurrencySelectV2Content({
  value,
  onChange,
  options: given,
  multiple = false,
  conversionMode = 'disallowed',
  convertOtherCurrencies = false,
  isDisabled = false,
  isReadOnly = false,
  isOptionDisabled,
}: ContentProps) {
  const enabled = useDefaultCurrencyOptions();
  const options = given ?? enabled;
  const chosen = listOf(value);
  const isForced = conversionMode === 'forced';
  const isConverting = isForced || (conversionMode === 'allowed' && convertOtherCurrencies);
  const isFixed = isDisabled || isReadOnly;

  // With USD and EUR chosen in a multiple choice, switching conversion on reports "USD" alone, as
  // there is one target; without conversion the same codes go out as a list.
  const report = (codes: string[], isConverted: boolean) => {
    if (isFixed) return;
    onChange?.(multiple && !isConverted ? codes : (codes[0] ?? ''), { convertOtherCurrencies: isConverted });
  };
  // While `isOff`, the list shows no selection and its options are disabled. Both lists read the
  // same `chosen`, so one currency would otherwise look picked as target and as shown currency at
  // once.
  const radios = (isOff: boolean, isConverted: boolean, label: string) => (
    <RadioGroup
      label={label}
      value={isOff ? undefined : chosen[0]}
      onChange={(code) => report([code], isConverted)}
      options={options.map((option) => ({
        value: option.value,
        label: option.label,
        isDisabled: isFixed || isOff || (isOptionDisabled?.(option) ?? false),
      }))}
    />
  );
  const target = radios(!isConverting, true, 'تحويل كل العملات إلى');
  // Each tick rebuilds the list from the options, so codes come out in their order and one that is
  // not offered is dropped. With USD, EUR and TRY offered and TRY and USD chosen, ticking EUR
  // reports USD, EUR, TRY.
  const shown = multiple ? (
    <View>
      {options.map((option) => (
        <Checkbox
          key={option.value}
          label={option.label}
          isChecked={!isConverting && chosen.includes(option.value)}
          isDisabled={isFixed || isConverting}
          onChange={(isChecked) =>
            report(
              options
                .map((other) => other.value)
                .filter((code) => (code === option.value ? isChecked : chosen.includes(code))),
              false,
            )
          }
        />
      ))}
    </View>
  ) : (
    radios(isConverting, false, 'عرض العملة')
  );

  // Conversion is off in this mode whatever the flag says, so `shown` is not greyed out by it.
  if (conversionMode === 'disallowed') return shown;
  if (isForced) {
    return (
      <View className="gap-3">
        {target}
        <NoticeBox tone="info" icon={ArrowRightLeft}>
          سيتم تحويل العملات الأخرى إلى العملة المحددة وفق أسعار الصرف المسجّلة في التواريخ الموافقة.
        </NoticeBox>
      </View>
    );
  }
  // The two headings are separate groups of one option each, so that a currency list can stand
  // beneath either. Both get the same value, and the group without that option appears unselected,
  // which makes them act as one choice.
  const mode = (isOn: boolean, label: string): { value: 'true' | 'false'; label: string; isDisabled: boolean } => ({
    value: isOn ? 'true' : 'false',
    label,
    isDisabled: isFixed,
  });
  const choose = (choice: 'true' | 'false') => report(chosen, choice === 'true');
  return (
    <View>
      <RadioGroup
        label="العملات الأخرى"
        value={isConverting ? 'true' : 'false'}
        onChange={choose}
        options={[mode(true, 'تحويل كل العملات إلى:')]}
      />
      <View className="ps-7">{target}</View>
      <RadioGroup
        label="العملات المعروضة"
        value={isConverting ? 'true' : 'false'}
        onChange={choose}
        options={[mode(false, multiple ? 'عرض العملات المحدّدة فقط:' : 'عرض العملة التالية فقط:')]}
      />
      <View className="ps-7">{shown}</View>
    </View>
  );
}

type Props = ContentProps &
  Omit<ButtonProps, keyof ContentProps | 'children'> & { isAnchored?: boolean; readOnlyOnSingleOption?: boolean };

/** A button that opens the choice of a report's currencies. */
export function CurrencySelectV2({
  isAnchored = true,
  readOnlyOnSingleOption = true,
  value,
  onChange,
  options: given,
  multiple = false,
  conversionMode = 'disallowed',
  convertOtherCurrencies = false,
  isDisabled = false,
  isReadOnly = false,
  isOptionDisabled,
  className,
  ...button
}: Props) {
  const enabled = useDefaultCurrencyOptions();
  const { listFormatter } = useCurrencyFormatters();
  const options = given ?? enabled;
  const codes = listOf(value);
  // Follows the order of the options, not of the codes; a chosen code that is not offered is
  // missing from the summary.
  const chosen = options.filter((option) => codes.includes(option.value));
  const isConverting = convertOtherCurrencies && conversionMode !== 'forced';
  const names = chosen.map(({ narrowLabel }) => narrowLabel);
  // While converting, the first chosen name stands after the word for "all" and an arrow;
  // otherwise the names are joined as a list. An empty result gives way to the prompt on the
  // button.
  const summary = isConverting && names[0] ? `الكلّ ← ${names[0]}` : listFormatter().format(names);
  // A sole currency that is already chosen leaves nothing to pick, so the button takes only the
  // `ref` from the trigger and loses its chevron. Until it is chosen, the button must still open.
  const isFixed = readOnlyOnSingleOption && options.length === 1 && chosen.length === 1;
  const isFiltering = !isConverting && multiple && chosen.length < options.length;

  return (
    <ResponsiveLayer
      title="اختر العملة"
      size="xs"
      isAnchored={isAnchored}
      trigger={(trigger) => (
        <Button
          variant="outline"
          action="secondary"
          isDisabled={isDisabled || isReadOnly}
          className={mergeClasses(isFiltering && 'bg-primary-100', className)}
          {...button}
          {...(isFixed ? { ref: trigger.ref, tabIndex: -1, role: 'none' } : trigger)}
        >
          <ButtonIcon as={isConverting ? ArrowRightLeft : Coins} />
          <ButtonText>{summary || 'اختر العملة'}</ButtonText>
          {!isFixed && <ButtonIcon as={ChevronDown} className="size-4" />}
        </Button>
      )}
    >
      <CurrencySelectV2Content
        {...{ value, onChange, options, multiple, conversionMode, convertOtherCurrencies }}
        {...{ isDisabled, isReadOnly, isOptionDisabled }}
      />
    </ResponsiveLayer>
  );
}

type PlainProps = {
  value: string;
  onChange: (code: string) => void;
  isReadOnly?: boolean;
  readOnlyOnSingleOption?: boolean;
  testID?: string;
};

/** Picks one of the clinic's currencies. */
export function CurrencySelect({ value, onChange, isReadOnly, readOnlyOnSingleOption = true, testID }: PlainProps) {
  const items = buildCurrencySelectItems(useDefaultCurrencyOptions(), false);
  // Undefined for a code that is not offered, which keeps a sole option choosable unless the field
  // is read-only.
  const selected = items.find(({ key }) => key === value);
  return (
    <Select
      label="اختر العملة"
      placeholder="اختر العملة"
      items={items}
      selectedKey={selected}
      searchable="never"
      clearable={false}
      disabled={isReadOnly || (readOnlyOnSingleOption && items.length === 1 && selected !== undefined)}
      onSelectionChange={(item) => item?.key && onChange(item.key)}
      testID={testID}
    />
  );
}
