/*
 * Turns the chairs list into the props a picker takes, adding how an option and a chosen chair are
 * drawn. Both drawings share the color lookup and the chair icon, and both leave the icon out for
 * the entry with a null key.
 */
import { LabelChip } from '#/components/LabelChip';
import { type ComboboxItem, isNewComboboxItem } from '#/components/pickers/comboboxItem';
import type { RenderItem } from '#/components/pickers/OptionRow';
import { ColoredOptionIcon } from '#/components/pills/ColoredOptionIcon';
import { DentalChair } from './DentalChair';
import { useChairsList } from './useChairsList';

const colorOf = ({ hex_color }: ComboboxItem) => hex_color as string | null | undefined;

const renderChair: RenderItem = (item, { defaultRender, ...state }) => (
  <>
    {item.key !== null && !isNewComboboxItem(item) && (
      <ColoredOptionIcon as={DentalChair} hexColor={colorOf(item)} className="size-5" />
    )}
    {defaultRender(item, state)}
  </>
);

/**
 * The text is empty until the chair's name is known, or if it has none; dots then stand in for it.
 */
const renderChosen = (item: ComboboxItem, onRemove?: () => void) => (
  <LabelChip
    label={{ label: item.textValue || '...', hex_color: colorOf(item) }}
    iconComponent={item.key === null ? null : DentalChair}
    onRemove={onRemove}
    isInPicker
  />
);

/** The props that make any picker one of chairs. */
export const useChairPicker = (options: Parameters<typeof useChairsList>[0]) => {
  const { items, inputValue, onInputChange, loadingState, error, getTextValueWithExtraPropsForItem } =
    useChairsList(options);
  return {
    items,
    inputValue,
    onInputChange,
    loadingState,
    error,
    getTextValueWithExtraPropsForItem,
    renderChosen,
    children: renderChair,
  };
};

/**
 * The chair fields omit these keys from the props they accept, so a prop added to the hook's
 * result can no longer be passed by their callers.
 */
export type ChairPicker = ReturnType<typeof useChairPicker>;
