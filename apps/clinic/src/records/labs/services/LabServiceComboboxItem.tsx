/*
 * Draws one row of a picker of lab services: the name above the lab on one side, the price above
 * its unit on the other, and a check mark if the row is selected. The row that offers to add a new
 * entry goes back to the picker's default rendering.
 */
import Check from 'lucide-react-native/icons/check';
import { View } from 'react-native';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { Icon } from '#/components/Icon';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { type ComboboxItem, isNewComboboxItem } from '#/components/pickers/comboboxItem';
import type { RenderItem } from '#/components/pickers/OptionRow';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { pricingUnitLabel } from '#/records/services/unitPricing';
import { DentalProthesis } from '../DentalProthesis';
import type { LabServiceItem } from './labServiceItem';

type Props = { item: ComboboxItem } & Parameters<RenderItem>[1];

/** A lab's service in a picker's list, with its lab and price. */
export function LabServiceComboboxItem({ item, defaultRender, ...state }: Props) {
  // This must come before the cast below, since the row for a new entry isn't a stored service and
  // has no lab or price to read.
  if (isNewComboboxItem(item)) return defaultRender(item, state);
  // The cast goes through `unknown`, so the compiler checks nothing here. The picker must be given
  // items shaped like `LabServiceItem`.
  const { lab_service_name, lab_name, default_amount, default_currency, unit } = item as unknown as LabServiceItem;
  // Shared by both texts, so a search term is highlighted in the lab's name as well as in the
  // service's.
  const look = { searchTerm: state.inputValue, textComponent: SensitiveText, numberOfLines: 1 };
  // The price is compared with null, so a price of 0 is still shown. The unit sits inside that
  // block and is left out when there is no price.
  return (
    <>
      <View className="min-w-0 flex-1">
        <SearchHighlightedText {...look} text={lab_service_name} className="text-sm" />
        {lab_name && (
          <View className="flex-row items-center gap-1">
            <Icon as={DentalProthesis} className="size-3 text-typography-500" />
            <SearchHighlightedText {...look} text={lab_name} className="shrink text-typography-500 text-xs" />
          </View>
        )}
      </View>
      {default_amount !== null && (
        <View className="items-end">
          <StyledCurrency amount={default_amount} currency={default_currency} size="sm" sensitive={false} />
          {unit && <Text className="text-typography-500 text-xs">{pricingUnitLabel(unit, 'lab_service')}</Text>}
        </View>
      )}
      {state.isSelected && <Icon as={Check} className="size-5 text-primary-700" />}
    </>
  );
}
