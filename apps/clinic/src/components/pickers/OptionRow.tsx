/*
 * Draws one row of a picker's list. A group heading becomes plain text that can't be pressed;
 * other items become an option whose content comes from `renderItem` or, without one, from
 * `defaultRender`. A custom `renderItem` is handed `defaultRender` together with the row's state,
 * so it can add to the usual content instead of rebuilding it. The row holds no state: selection
 * and focus come in as props, and presses and pointer moves go out through callbacks.
 */
import Check from 'lucide-react-native/icons/check';
import Plus from 'lucide-react-native/icons/plus';
import type { ComponentType, ReactNode } from 'react';
import { Pressable, type TextProps, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon } from '../Icon';
import { Text } from '../Text';
import { type ComboboxItem, isGroupHeader, isNewComboboxItem } from './comboboxItem';

export const ROW_HEIGHT = 44;

export type RowState = {
  isSelected: boolean;
  isFocused: boolean;
  isDisabled: boolean;
  index: number;
  inputValue: string;
  textComponent: ComponentType<TextProps>;
  /** The text of the entry that creates an item. */
  newItemText: string;
};
export type RenderItem = (
  item: ComboboxItem,
  state: RowState & { defaultRender: (item: ComboboxItem, state: RowState) => ReactNode },
) => ReactNode;

/** The content of a row, unless the picker renders its own. */
export const defaultRender = (
  item: ComboboxItem,
  { isSelected, textComponent: RowText, newItemText }: RowState,
): ReactNode => {
  // The entry is recognised by identity with `newItemSymbol`, so a copy of that object would be
  // drawn as an ordinary item. The symbol has no text of its own, hence `newItemText`.
  if (isNewComboboxItem(item)) {
    return (
      <>
        <Icon as={Plus} className="size-5 text-primary-700" />
        <Text numberOfLines={1} className="shrink font-medium text-primary-700 text-sm">
          {newItemText}
        </Text>
      </>
    );
  }
  // An item without a text shows its key, and one whose key is null as well shows an empty text.
  return (
    <>
      <RowText numberOfLines={1} className={mergeClasses('flex-1 text-sm', isSelected && 'font-semibold')}>
        {item.textValue ?? item.key ?? ''}
      </RowText>
      {isSelected && <Icon as={Check} className="size-5 text-primary-700" />}
    </>
  );
};

type Props = RowState & {
  id: string;
  item: ComboboxItem;
  height: number;
  /** Marked by the keyboard, not by the mouse: shows an outline. */
  isReached: boolean;
  onChoose: () => void;
  onHover: () => void;
  renderItem?: RenderItem;
  testID?: string;
};

/**
 * `state` gathers what is left after the named props, which are the fields of `RowState`;
 * `isReached` stays out of what renderers get.
 */
export function OptionRow({ id, item, height, isReached, onChoose, onHover, renderItem, testID, ...state }: Props) {
  // Headings return before the option is built, so they have no `nativeID`, no role of an option
  // and no handlers.
  if (isGroupHeader(item)) {
    return (
      <View role="presentation" className="justify-end px-4 pb-1" style={{ height }}>
        <Text className="font-semibold text-typography-500 text-xs">{item.textValue}</Text>
      </View>
    );
  }
  return (
    <Pressable
      nativeID={id}
      testID={testID}
      role="option"
      aria-selected={state.isSelected}
      aria-disabled={state.isDisabled}
      disabled={state.isDisabled}
      // The focus stays in the search field, from which arrow keys mark a row.
      focusable={false}
      tabIndex={-1}
      onPress={onChoose}
      onPointerMove={onHover}
      className={mergeClasses(
        'flex-row items-center gap-3 px-4',
        state.index % 2 === 1 && 'bg-background-50',
        state.isSelected && 'bg-primary-50',
        state.isFocused && 'bg-background-200',
        isReached && 'outline-2 outline-primary-600 -outline-offset-2',
        state.isDisabled && 'opacity-40',
      )}
      style={{ height }}
    >
      {renderItem ? renderItem(item, { ...state, defaultRender }) : defaultRender(item, state)}
    </Pressable>
  );
}
