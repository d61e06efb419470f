/*
 * Turns BasePicker into pickers for lists that the caller searches, for one item or for several.
 * The typed text goes up through `onInputChange`, and the matches come back as `items`. Both
 * pickers pass changes of the selection through a local `select`, which reports the new selection
 * and then empties the search. BasePicker works with a list of selected items, so the single
 * picker wraps its item in one.
 */
import { BasePicker, type PickerProps } from './BasePicker';
import { type ComboboxItem, toggleItem, withoutDuplicates } from './comboboxItem';
import { type LookUpText, useItemTexts } from './useItemTexts';

type Common = PickerProps & {
  /** The items that match the typed text: the caller searches them. */
  items: readonly ComboboxItem[];
  inputValue: string;
  onInputChange: (text: string) => void;
  /**
   * Goes to `useItemTexts` with the chosen items, which pass through its result before they are
   * shown.
   */
  getTextValueWithExtraPropsForItem?: LookUpText;
};

type ComboBoxProps = Common & {
  /**
   * Null and undefined both mean that nothing is chosen.
   */
  selectedKey?: ComboboxItem | null;
  onSelectionChange: (item: ComboboxItem | null) => void;
};

/** Picks one item of a list that the caller searches, as in the database. */
export function ComboBox({
  items,
  inputValue,
  onInputChange,
  selectedKey,
  onSelectionChange,
  getTextValueWithExtraPropsForItem,
  ...picker
}: ComboBoxProps) {
  const selected = selectedKey ? [selectedKey] : [];
  const nameOf = useItemTexts(selected, getTextValueWithExtraPropsForItem);
  const select = (item: ComboboxItem | null) => {
    onSelectionChange(item);
    // Otherwise the next opening would still show the matches of the former search.
    onInputChange('');
  };
  return (
    <BasePicker
      {...picker}
      items={items}
      search={{ text: inputValue, onChange: onInputChange }}
      isMulti={false}
      isTextHandedOver
      selected={selected.map(nameOf)}
      onChoose={select}
      onCreated={select}
      onClear={() => select(null)}
      onRemove={() => select(null)}
    />
  );
}

type MultiProps = Common & {
  selectedKeys?: readonly ComboboxItem[];
  onSelectionChange: (items: ComboboxItem[]) => void;
};

/** Picks several items of a list that the caller searches. */
export function MultiComboBox({
  items,
  inputValue,
  onInputChange,
  selectedKeys = [],
  onSelectionChange,
  getTextValueWithExtraPropsForItem,
  ...picker
}: MultiProps) {
  const nameOf = useItemTexts(selectedKeys, getTextValueWithExtraPropsForItem);
  // Choosing toggles an item, but a created one is appended instead, so that it isn't taken out if
  // it is chosen already.
  const select = (chosen: ComboboxItem[]) => {
    onSelectionChange(chosen);
    onInputChange('');
  };
  return (
    <BasePicker
      {...picker}
      items={items}
      search={{ text: inputValue, onChange: onInputChange }}
      isMulti
      isTextHandedOver
      selected={selectedKeys.map(nameOf)}
      onChoose={(item) => select(toggleItem(selectedKeys, item))}
      onCreated={(item) => select(withoutDuplicates([...selectedKeys, item]))}
      onClear={() => select([])}
      onRemove={(item) => select(withoutDuplicates(selectedKeys.filter(({ key }) => key !== item.key)))}
    />
  );
}
