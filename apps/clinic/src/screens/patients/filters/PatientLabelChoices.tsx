import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { Button, ButtonText } from '../../../components/Button';
import { LabelChip } from '../../../components/LabelChip';
import { SearchField } from '../../../components/SearchField';
import { Text } from '../../../components/Text';
import { useOrganization } from '../../../library/user/organizationContext';
import { ShowSystemLabelsMenu } from '../../../records/patients/labels/ShowSystemLabelsMenu';
import { showSystemLabels$ } from '../../../records/patients/labels/showSystemLabels';
import { useLabels } from '../../../records/patients/labels/useLabels';
import { mergeClasses } from '../../../utils/mergeClasses';

const MANY = 12;

type Props = { selectedLabelIds: readonly string[]; onSelectionChange: (labelIds: string[]) => void };

export default function PatientLabelChoices({ selectedLabelIds, onSelectionChange }: Props) {
  const { organizationId } = useOrganization();
  const { items, inputValue, onInputChange, loadingState } = useLabels(organizationId, useValue(showSystemLabels$));
  const toggle = (id: string) =>
    onSelectionChange(
      selectedLabelIds.includes(id) ? selectedLabelIds.filter((other) => other !== id) : [...selectedLabelIds, id],
    );
  const isSearchable = items.length > MANY || inputValue !== '';
  const choices =
    items.length === 0 && loadingState === 'idle' ? (
      <Text className="py-2 text-sm text-typography-500">
        {inputValue ? 'لا وسم بهذا الاسم' : 'لم تُضِف عيادتك وسومًا بعد. تُضاف الوسوم من بطاقة المريض.'}
      </Text>
    ) : (
      <View className="flex-row flex-wrap gap-2">
        {items.map(({ id, textValue, hex_color }) => (
          <LabelChip
            key={id}
            size="sm"
            label={{ label: textValue, hex_color }}
            searchTerm={inputValue}
            isSelected={selectedLabelIds.includes(id)}
            onToggle={() => toggle(id)}
          />
        ))}
      </View>
    );
  return (
    <View className="gap-3">
      <View className={mergeClasses('flex-row gap-1', isSearchable ? 'items-center' : 'items-start')}>
        {isSearchable ? (
          <SearchField value={inputValue} onChangeText={onInputChange} label="بحث في الوسوم" />
        ) : (
          <View className="flex-1">{choices}</View>
        )}
        <ShowSystemLabelsMenu />
      </View>
      {isSearchable && choices}
      {selectedLabelIds.length > 0 && (
        <Button variant="link" size="sm" className="self-start" onPress={() => onSelectionChange([])}>
          <ButtonText>إزالة التصفية</ButtonText>
        </Button>
      )}
    </View>
  );
}
