/*
 * Offers the subjects through a `Select`, whose callbacks hand back general options instead of
 * subjects. Both the pictures and the chosen member are therefore found by looking up the option's
 * key in `items`.
 */
import { View } from 'react-native';
import type { ComboboxItem } from '#/components/pickers/comboboxItem';
import { Select } from '#/components/pickers/Select';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { SubjectLeading } from './SubjectLeading';
import type { SubjectChoiceProps } from './SubjectList';

/** `SubjectList` as a dropdown, for windows without room for a list. */
export function SubjectSelect({ items, activeMemberId, onSelect }: SubjectChoiceProps) {
  // The key identifies an option because it is a string even for the clinic, whose `memberId` is
  // null. An unknown key gives undefined, and then no picture is drawn.
  const itemOf = ({ key }: ComboboxItem) => items.find((item) => item.key === key);
  const drawLeading = (option: ComboboxItem) => {
    const item = itemOf(option);
    return item && <SubjectLeading item={item} className="size-7" dotTestID={`schedule-subject-dirty-${item.key}`} />;
  };
  return (
    <View className="min-w-0 flex-1">
      <Select
        label="دوام من"
        items={items}
        selectedKey={items.find(({ memberId }) => memberId === activeMemberId)}
        onSelectionChange={(option) => {
          // An empty selection is dropped here. Passing it on as null would choose the clinic.
          const item = option && itemOf(option);
          if (item) onSelect(item.memberId);
        }}
        searchable="never"
        clearable={false}
        textComponent={SensitiveText}
        renderChosenIcon={drawLeading}
        testID="schedule-subject-select"
      >
        {(option, { defaultRender, ...state }) => (
          <>
            {drawLeading(option)}
            {defaultRender(option, state)}
          </>
        )}
      </Select>
    </View>
  );
}
