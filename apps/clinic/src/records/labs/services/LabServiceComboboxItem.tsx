import { View } from 'react-native';
import { SearchHighlightedText } from '../../../components/HighlightedText';
import { Icon } from '../../../components/Icon';
import { type ComboboxItem, isNewComboboxItem } from '../../../components/pickers/comboboxItem';
import type { RenderItem } from '../../../components/pickers/OptionRow';
import { SensitiveText } from '../../../components/sensitive/SensitiveText';
import { DentalProthesis } from '../DentalProthesis';
import type { LabServiceItem } from './useLabServices';

type Props = { item: ComboboxItem } & Parameters<RenderItem>[1];

/** A lab's service in the list of a picker, with the lab. */
export function LabServiceComboboxItem({ item, defaultRender, ...state }: Props) {
  if (isNewComboboxItem(item)) return defaultRender(item, state);
  const { lab_service_name, lab_name } = item as unknown as LabServiceItem;
  const look = { searchTerm: state.inputValue, textComponent: SensitiveText, numberOfLines: 1 };
  return (
    <View className="min-w-0 flex-1">
      <SearchHighlightedText {...look} text={lab_service_name} className="text-sm" />
      {lab_name && (
        <View className="flex-row items-center gap-1">
          <Icon as={DentalProthesis} className="size-3 text-typography-500" />
          <SearchHighlightedText {...look} text={lab_name} className="shrink text-typography-500 text-xs" />
        </View>
      )}
    </View>
  );
}
