/*
 * Lays out an amount field, one picker for either the currency or the wallet, an optional unit
 * picker and a calculator. The caller owns all the values; the only state here is whether the
 * calculator is open. On each render either pickWallet or pickCurrency turns the same shared props
 * into props for a single Select, whose choice goes back through onWalletChange or
 * onCurrencyChange. In wallet mode the currency arrives together with the wallet, and
 * onCurrencyChange isn't called.
 */
import Coins from 'lucide-react-native/icons/coins';
import Wallet from 'lucide-react-native/icons/wallet';
import { type ComponentProps, type Ref, useState } from 'react';
import { type TextInput, View } from 'react-native';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';
import { mergeClasses } from '#/utils/mergeClasses';
import { IconButton } from '../IconButton';
import type { PickerProps } from '../pickers/BasePicker';
import { Select } from '../pickers/Select';
import { useIsTouch } from '../viewport';
import { CalculatorIcon, CalculatorLayer } from './CalculatorLayer';
import {
  buildCurrencySelectItems,
  type CurrencyOption,
  currencyForSelectedKey,
  ensureSelectedCurrencyOption,
  useAllCurrencyOptions,
  useDefaultCurrencyOptions,
} from './currencyOptions';
import { MathNumberInput } from './MathNumberInput';
import { PickerTrigger } from './PickerTrigger';
import { renderWallet } from './WalletLabel';
import { buildWalletSelectItems, isWalletChoice, selectedWalletItem, type WalletContext } from './walletSelectItems';

/**
 * One call reports both values, so the caller can store them together and never hold a wallet
 * beside another wallet's currency.
 */
type WalletMode = WalletContext & { onWalletChange: (walletKey: string | null, currency: string) => void };
export type UnitPicker = {
  value: string;
  options: readonly { key: string; label: string }[];
  onChange: (key: string) => void;
  label: string;
  isDisabled?: boolean;
};

type Props = {
  ref?: Ref<TextInput>;
  label?: string;
  amount: AmountValue;
  /**
   * Must take both types. The calculator's text '1235' arrives as the number 1235, while text that
   * isn't a finite number, such as '12+', is passed on unchanged.
   */
  onAmountChange: (amount: number | string) => void;
  onAmountBlur?: () => void;
  currency: string;
  onCurrencyChange: (currency: string) => void;
  isInvalid?: boolean;
  placeholder?: string;
  autoFocus?: boolean;
  /**
   * Replaces the list of default currencies rather than adding to it.
   */
  currencyOptions?: readonly CurrencyOption[];
  isCurrencyReadOnly?: boolean;
  isDisabled?: boolean;
  /** The currency may be left empty. */
  isCurrencyClearable?: boolean;
  /** Renders another trigger for the list of currencies. */
  renderCurrencyTrigger?: PickerProps['renderTrigger'];
  /** Chooses a wallet, and with it the currency. */
  walletMode?: WalletMode;
  unitPicker?: UnitPicker;
  /** All in one box, for lists of prices. */
  isJoined?: boolean;
  /**
   * Also the stem for the picker's ID: 'price' gives 'price-currency' or 'price-wallet'. Without
   * it the picker gets none.
   */
  testID?: string;
};

/** The look of parts within one box: lines separate them, side by side or, without enough room, below each other. */
const JOINED =
  'rounded-none border-0 border-s border-t border-outline-200 -ms-px -mt-px web:-outline-offset-2 web:focus-visible:-outline-offset-2';

/** An amount with its currency or wallet, and for a price with its unit. */
export function AmountCurrencyInput({
  ref,
  label = 'المبلغ',
  amount,
  onAmountChange,
  onAmountBlur,
  currency,
  onCurrencyChange,
  isInvalid = false,
  placeholder,
  autoFocus,
  currencyOptions,
  isCurrencyReadOnly = false,
  isDisabled = false,
  isCurrencyClearable = false,
  renderCurrencyTrigger,
  walletMode,
  unitPicker,
  isJoined = false,
  testID,
}: Props) {
  // The calculator's layer stays mounted and is shown by this flag. It starts from the amount as
  // readAmount reads it, or from the raw amount if that gives nothing, or from empty text if there
  // is no amount.
  const [isCalculating, setIsCalculating] = useState(false);
  // Phones' number pads have no signs for arithmetic, which a real keyboard has.
  const canCalculate = useIsTouch() && !isDisabled && !isJoined;
  const enabled = useDefaultCurrencyOptions();
  const all = useAllCurrencyOptions();
  // The current currency is passed along with the list, since a record may hold one that the list
  // on offer lacks.
  const options = ensureSelectedCurrencyOption(currencyOptions ?? enabled, currency, all);
  const shared = { options, currency, isInvalid, isDisabled, isCurrencyReadOnly, isCurrencyClearable, isJoined };

  return (
    <View
      className={mergeClasses(
        'flex-row flex-wrap items-center',
        isJoined ? 'overflow-hidden rounded-md border border-outline-400' : 'gap-2',
        isJoined && isInvalid && 'border-error-600',
      )}
    >
      <View className={mergeClasses('flex-1 justify-center', isJoined ? 'min-w-28' : 'min-w-40')}>
        <MathNumberInput
          ref={ref}
          aria-label={label}
          value={amount}
          onChange={onAmountChange}
          currency={currency}
          onBlur={onAmountBlur}
          isInvalid={isInvalid}
          isDisabled={isDisabled}
          placeholder={placeholder}
          autoFocus={autoFocus}
          testID={testID}
          // In browsers the input is left to right, while the button is at the end of a right-to-left line.
          className={mergeClasses(canCalculate && 'pe-11 web:rtl:pr-3 web:rtl:pl-11', isJoined && JOINED)}
        />
        {canCalculate && (
          <IconButton
            icon={CalculatorIcon}
            label="الآلة الحاسبة"
            onPress={() => setIsCalculating(true)}
            className="absolute end-0"
          />
        )}
      </View>
      {/* One picker for both: wallets that arrive late must not take the button away from whoever has reached it. */}
      <Select
        {...(walletMode
          ? pickWallet({ ...shared, walletMode, testID: testID && `${testID}-wallet` })
          : pickCurrency({
              ...shared,
              onCurrencyChange,
              renderCurrencyTrigger,
              testID: testID && `${testID}-currency`,
            }))}
      />
      {unitPicker && (
        <UnitPickerSlot {...unitPicker} isDisabled={isDisabled || unitPicker.isDisabled} isJoined={isJoined} />
      )}
      <CalculatorLayer
        value={String(readAmount(amount) ?? amount ?? '')}
        currency={currency}
        onChange={(text) => onAmountChange(Number.isFinite(Number(text)) ? Number(text) : text)}
        isOpen={isCalculating}
        onClose={() => setIsCalculating(false)}
      />
    </View>
  );
}

type SelectProps = ComponentProps<typeof Select>;
type PickProps = {
  options: readonly CurrencyOption[];
  currency: string;
  isInvalid: boolean;
  isDisabled: boolean;
  isCurrencyReadOnly: boolean;
  isCurrencyClearable: boolean;
  isJoined: boolean;
  testID?: string;
};

/**
 * Builds props instead of rendering, as pickWallet does. Were these two components, switching
 * between them would mount a new Select and its button would lose the focus.
 */
const pickCurrency = ({
  options,
  currency,
  isInvalid,
  isDisabled,
  isCurrencyReadOnly,
  isCurrencyClearable,
  onCurrencyChange,
  renderCurrencyTrigger,
  isJoined,
  testID,
}: PickProps & Pick<Props, 'onCurrencyChange' | 'renderCurrencyTrigger'>): SelectProps => {
  const items = buildCurrencySelectItems(options, isCurrencyClearable);
  const selected = items.find(({ key }) => key === currency);
  // A single currency that is already chosen leaves nothing to pick. With only USD on offer and
  // USD chosen the picker is fixed, but with no match for the current currency it stays open to
  // choice, and so it does when the currency may be cleared.
  const isFixed = isCurrencyReadOnly || (options.length === 1 && !isCurrencyClearable && selected !== undefined);
  return {
    label: 'اختر العملة',
    items,
    selectedKey: selected,
    searchable: 'never',
    disabled: isDisabled,
    testID,
    // No item, or one with an empty key, is ignored. The key is translated before it is reported,
    // because an item's key need not be the currency itself.
    onSelectionChange: (item) => item?.key && onCurrencyChange(currencyForSelectedKey(item.key)),
    // A caller's trigger learns of a fixed currency through disabled, the built-in one through
    // isReadOnly. If the caller's function returns null or undefined, the built-in trigger is
    // shown.
    renderTrigger: (trigger, { isOpen }) =>
      renderCurrencyTrigger?.({ ...trigger, disabled: isDisabled || isFixed }, { isOpen }) ?? (
        <PickerTrigger
          {...trigger}
          isOpen={isOpen}
          isInvalid={isInvalid}
          isReadOnly={isFixed}
          icon={isJoined ? undefined : Coins}
          className={isJoined ? JOINED : undefined}
          label={selected?.narrowLabel as string | undefined}
          placeholder="العملة"
          accessibilityLabel={isFixed ? 'العملة' : 'اختر العملة'}
          dataSet={{ currency }}
          testID={testID}
        />
      ),
  };
};

/**
 * Offers wallets in place of currencies. The choice is described by two values, the wallet's key
 * and the currency, so both are needed to find the selected item.
 */
const pickWallet = ({
  options,
  currency,
  isInvalid,
  isDisabled,
  isCurrencyReadOnly,
  isCurrencyClearable,
  walletMode,
  testID,
}: PickProps & { walletMode: WalletMode }): SelectProps => {
  // A read-only currency still lets the wallet change, but only among those offered for that
  // currency. While the currency is empty there is nothing to filter by, and the options stay as
  // they are.
  const offered = isCurrencyReadOnly && currency ? options.filter(({ value }) => value === currency) : options;
  // Clearing would change the currency too, so a read-only one rules it out even if the caller
  // allows clearing.
  const items = buildWalletSelectItems(offered, walletMode, isCurrencyClearable && !isCurrencyReadOnly);
  const selected = selectedWalletItem(items, walletMode.walletKey, currency);
  // The list can hold entries that aren't wallet choices. They don't count here: with one real
  // choice or none, the picker is disabled.
  return {
    label: 'اختر المحفظة',
    items,
    selectedKey: selected,
    searchable: 'never',
    disabled: isDisabled || items.filter(isWalletChoice).length <= 1,
    testID,
    onSelectionChange: (item) => {
      // Leaves out entries that can't be chosen as a wallet, and narrows the type so that the
      // item's currency can be read.
      if (!isWalletChoice(item)) return;
      // An item without a currency is the empty choice and reports a null wallet with an empty
      // currency. An item 'safe' in USD reports 'safe' and 'USD'.
      walletMode.onWalletChange(item.currency ? item.key : null, item.currency);
    },
    // The wallet icon appears only for a wallet that isn't a default one; a default or a missing
    // choice shows coins. The data attribute is an empty string when nothing is selected, so it is
    // present either way.
    renderTrigger: (trigger, { isOpen }) => (
      <PickerTrigger
        {...trigger}
        isOpen={isOpen}
        isInvalid={isInvalid}
        icon={selected && !selected.isDefault ? Wallet : Coins}
        label={selected?.narrowLabel}
        placeholder="العملة"
        accessibilityLabel="اختر المحفظة"
        dataSet={{ currency, walletKey: selected?.key ?? '' }}
        testID={testID}
      />
    ),
    children: renderWallet,
  };
};

/**
 * The unit picker is a Select of its own, independent of the currency and wallet. The caller's
 * isDisabled already includes that of the whole input.
 */
function UnitPickerSlot({ value, options, onChange, label, isDisabled, isJoined }: UnitPicker & { isJoined: boolean }) {
  const items = options.map((option) => ({ key: option.key, textValue: option.label }));
  // A value that isn't among the options selects nothing, and the button then shows the label as
  // its placeholder. The data attribute still carries the value as given.
  const selected = items.find(({ key }) => key === value);
  return (
    <Select
      label={label}
      items={items}
      selectedKey={selected}
      searchable="never"
      disabled={isDisabled}
      onSelectionChange={(item) => item?.key && onChange(item.key)}
      renderTrigger={(trigger, { isOpen }) => (
        <PickerTrigger
          {...trigger}
          isOpen={isOpen}
          label={selected?.textValue}
          placeholder={label}
          accessibilityLabel={label}
          dataSet={{ unit: value }}
          className={mergeClasses(isJoined && JOINED, isDisabled && 'opacity-40')}
        />
      )}
    />
  );
}
