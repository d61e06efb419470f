/*
 * Draws an icon button that opens a small layer with a notice about conversion and a radio group
 * of the clinic's enabled currencies. It keeps no state: the current choice comes in as a prop,
 * and a new one goes out through the callback, so the owner must pass it back.
 */
import ArrowLeftRight from 'lucide-react-native/icons/arrow-left-right';
import SlidersHorizontal from 'lucide-react-native/icons/sliders-horizontal';
import { View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { useCurrencyOptionsFor } from '#/components/money/currencyOptions';
import { NoticeBox } from '#/components/NoticeBox';
import { RadioGroup } from '#/components/RadioGroup';
import { Text } from '#/components/Text';
import { useEnabledCurrencies } from '#/library/locale/clinicCurrencies';

const TITLE = 'خيارات العرض';
const CURRENCY_LABEL = 'العملة المستخدمة لحصيلة كلّ يوم';

type Props = {
  displayCurrency: string;
  onDisplayCurrencyChange: (currency: string) => void;
};

/** Chooses the currency of each day's total. Hidden in clinics with only one currency. */
export function DisplayOptionsButton({ displayCurrency, onDisplayCurrencyChange }: Props) {
  const options = useCurrencyOptionsFor(useEnabledCurrencies());
  // An empty list of options hides the button too. The hooks stand above this return, so that they
  // run in the same order at every render.
  if (options.length < 2) return null;
  // The layer's trigger props are spread first, so the button's own icon, label and test ID win
  // over them.
  return (
    <ResponsiveLayer
      title={TITLE}
      size="xs"
      isAnchored
      testID="display-options"
      trigger={(props) => (
        <IconButton {...props} icon={SlidersHorizontal} label={TITLE} testID="display-options-button" />
      )}
    >
      <View className="gap-3">
        <Text className="font-semibold text-sm">{CURRENCY_LABEL}</Text>
        <NoticeBox tone="info" icon={ArrowLeftRight}>
          <Text className="text-info-800 text-xs">
            سيتم تحويل العملات الأخرى إلى العملة المحددة وفق أسعار الصرف المسجّلة في التواريخ الموافقة.
          </Text>
        </NoticeBox>
        <RadioGroup
          label={CURRENCY_LABEL}
          value={displayCurrency}
          options={options}
          onChange={onDisplayCurrencyChange}
          testID="display-currency"
        />
      </View>
    </ResponsiveLayer>
  );
}
