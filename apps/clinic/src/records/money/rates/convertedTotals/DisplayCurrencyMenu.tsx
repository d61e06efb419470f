import ChevronDown from 'lucide-react-native/icons/chevron-down';
import { Button, ButtonIcon, ButtonText } from '../../../../components/Button';
import { ResponsiveMenu } from '../../../../components/layers/ResponsiveMenu';
import { useCurrencyFormatters } from '../../../../components/money/currencyOptions';
import { useViewCurrencies } from './viewCurrencies';

const LABEL = 'تغيير عملة العرض';

type Props = { selectedCurrency: string; onChange: (currency: string) => void; testID?: string };

/** Changes the currency into which totals are converted. */
export function DisplayCurrencyMenu({ selectedCurrency, onChange, testID }: Props) {
  const currencies = useViewCurrencies();
  const { formatCurrencyNarrow } = useCurrencyFormatters();
  return (
    <ResponsiveMenu
      label={LABEL}
      onAction={onChange}
      trigger={(trigger) => (
        <Button variant="link" size="xs" className="gap-1 px-0" aria-label={LABEL} testID={testID} {...trigger}>
          <ButtonText>{formatCurrencyNarrow(selectedCurrency)}</ButtonText>
          <ButtonIcon as={ChevronDown} className="size-3.5" />
        </Button>
      )}
    >
      {({ Item, Label }) =>
        currencies.map((code) => (
          <Item key={code} textValue={formatCurrencyNarrow(code)} isChecked={code === selectedCurrency}>
            <Label>{formatCurrencyNarrow(code)}</Label>
          </Item>
        ))
      }
    </ResponsiveMenu>
  );
}
