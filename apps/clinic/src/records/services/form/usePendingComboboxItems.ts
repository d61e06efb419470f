import { type ComboboxItem, filterItems } from '#/components/pickers/comboboxItem';
import type { LookUpText } from '#/components/pickers/useItemTexts';

type List = {
  items: readonly ComboboxItem[];
  inputValue: string;
  getTextValueWithExtraPropsForItem?: LookUpText;
};

/** Adds a record that is not stored yet to the top of a picker's list, if it matches the search text. */
export const usePendingComboboxItems = (
  { items, inputValue, getTextValueWithExtraPropsForItem: lookUp }: List,
  pending: { id: string; name: string } | null,
) => {
  const pendingItem = pending && { key: pending.id, textValue: pending.name };
  const described: LookUpText = (item) => (pendingItem?.key === item.key ? pendingItem : (lookUp?.(item) ?? {}));
  return {
    items: pendingItem
      ? [...filterItems([pendingItem], inputValue), ...items.filter(({ key }) => key !== pendingItem.key)]
      : items,
    getTextValueWithExtraPropsForItem: described,
  };
};
