/*
 * Provides a picker for one item and one for several, both as thin layers over `BasePicker`. The
 * caller owns the selection; what is kept here is the search text, which narrows `items` before
 * they are passed down. Chosen items that have no text yet get one from `useItemTexts`. Choosing,
 * creating, clearing and removing all end in `onSelectionChange` with the complete new selection.
 */
import { useState } from 'react';
import { BasePicker, type PickerProps } from './BasePicker';
import {
  type ComboboxItem,
  filterBeginnings,
  filterItems,
  isSearchOffered,
  type Searchable,
  toggleItem,
  withoutDuplicates,
} from './comboboxItem';
import { type LookUpText, useItemTexts } from './useItemTexts';

type Common = PickerProps & {
  items: readonly ComboboxItem[];
  searchable?: Searchable;
  /**
   * Counts with `searchable` "auto" alone; 10 if left out.
   */
  minSearchableCount?: number;
  /**
   * Asked about chosen items without a `textValue`, not about the items of the list.
   */
  getTextValueWithExtraPropsForItem?: LookUpText;
};

type SelectProps = Common & {
  selectedKey?: ComboboxItem | null;
  onSelectionChange: (item: ComboboxItem | null) => void;
};

/** The search within a select's own items; it is cleared when the list closes. */
const useOwnSearch = ({
  items,
  searchable = 'auto',
  minSearchableCount,
}: Pick<Common, 'items' | 'searchable' | 'minSearchableCount'>) => {
  const [text, setText] = useState('');
  // Counts all items, not the matches, so the search field stays while typing narrows the list.
  const isOffered = isSearchOffered(searchable, items.length, minSearchableCount);
  // A short list is filtered as well, though its search is hidden: typed letters then have to
  // begin a word, whereas an offered search finds them anywhere in the text.
  return {
    items: (isOffered ? filterItems : filterBeginnings)(items, text),
    search: { text, onChange: setText, isHidden: !isOffered },
    onClosed: () => setText(''),
  };
};

/**
 * Picks one item of a list.
 *
 *     <Select label="الخدمة" items={services} selectedKey={service} onSelectionChange={setService} />
 */
export function Select({
  items,
  selectedKey,
  onSelectionChange,
  searchable,
  minSearchableCount,
  getTextValueWithExtraPropsForItem,
  ...picker
}: SelectProps) {
  const own = useOwnSearch({ items, searchable, minSearchableCount });
  // An item whose key is null still counts as chosen here, since the object is tested and not its
  // key.
  const selected = selectedKey ? [selectedKey] : [];
  const nameOf = useItemTexts(selected, getTextValueWithExtraPropsForItem);
  return (
    <BasePicker
      {...picker}
      {...own}
      isMulti={false}
      isTextHandedOver={false}
      selected={selected.map(nameOf)}
      onChoose={onSelectionChange}
      onCreated={onSelectionChange}
      onClear={() => onSelectionChange(null)}
      onRemove={() => onSelectionChange(null)}
    />
  );
}

type MultiProps = Common & {
  selectedKeys?: readonly ComboboxItem[];
  /**
   * Choosing toggles by key: with a and b selected, choosing a leaves b. Creating adds without
   * toggling, so an item that is already selected stays.
   */
  onSelectionChange: (items: ComboboxItem[]) => void;
};

/** Picks several items of a list, which stays open meanwhile. */
export function MultiSelect({
  items,
  selectedKeys = [],
  onSelectionChange,
  searchable,
  minSearchableCount,
  getTextValueWithExtraPropsForItem,
  ...picker
}: MultiProps) {
  const own = useOwnSearch({ items, searchable, minSearchableCount });
  const nameOf = useItemTexts(selectedKeys, getTextValueWithExtraPropsForItem);
  return (
    <BasePicker
      {...picker}
      {...own}
      isMulti
      isTextHandedOver={false}
      selected={selectedKeys.map(nameOf)}
      onChoose={(item) => onSelectionChange(toggleItem(selectedKeys, item))}
      onCreated={(item) => onSelectionChange(withoutDuplicates([...selectedKeys, item]))}
      onClear={() => onSelectionChange([])}
      onRemove={(item) => onSelectionChange(withoutDuplicates(selectedKeys.filter(({ key }) => key !== item.key)))}
    />
  );
}
