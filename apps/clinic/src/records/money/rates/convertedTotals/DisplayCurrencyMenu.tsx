/*
 * Renders a button with the name of the current display currency, which opens a menu of currencies
 * to choose from. It keeps no state: the parent passes the selected code and gets the new choice
 * through `onChange`.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import { Button, ButtonIcon, type ButtonProps, ButtonText } from '#/components/Button';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { useCurrencyFormatters } from '#/components/money/currencyOptions';
import { useViewCurrencies } from './viewCurrencies';

const LABEL = 'تغيير عملة العرض';

type Props = {
  /**
   * If this code isn't in the list, the button still names it, but no item is checked.
   */
  selectedCurrency: string;
  onChange: (currency: string) => void;
  /** "outline" is for headers of pages and panels, and shows the currency's full name. */
  variant?: Extract<ButtonProps['variant'], 'link' | 'outline'>;
  /** By default, those into which amounts are converted. */
  currencies?: readonly string[];
  testID?: string;
};

/** Changes the currency in which totals are shown. */
export function DisplayCurrencyMenu({ selectedCurrency, onChange, variant = 'link', currencies, testID }: Props) {
  // Called even if `currencies` is given, because hooks must run in the same order on each render.
  const viewCurrencies = useViewCurrencies();
  const { formatCurrency, formatCurrencyNarrow } = useCurrencyFormatters();
  const isLink = variant === 'link';
  // The button and the items share one formatter, so the chosen name reads the same in both.
  const nameOf = isLink ? formatCurrencyNarrow : formatCurrency;
  // The button spreads the menu's trigger props last, so they override its own props of the same
  // name.
  return (
    <ResponsiveMenu
      label={LABEL}
      onAction={onChange}
      trigger={(trigger) => (
        <Button
          variant={variant}
          size="xs"
          className={isLink ? 'gap-1 px-0' : ''}
          aria-label={LABEL}
          testID={testID}
          {...trigger}
        >
          <ButtonText>{nameOf(selectedCurrency)}</ButtonText>
          <ButtonIcon as={ChevronDown} className="size-3.5" />
        </Button>
      )}
    >
      {({ Item, Label }) =>
        (currencies ?? viewCurrencies).map((code) => (
          <Item key={code} textValue={nameOf(code)} isChecked={code === selectedCurrency}>
            <Label>{nameOf(code)}</Label>
          </Item>
        ))
      }
    </ResponsiveMenu>
  );
}
