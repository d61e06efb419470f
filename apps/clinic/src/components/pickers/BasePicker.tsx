/*
 * Draws a field with its trigger, chips and clear button, and opens an OptionList from it, in a
 * popup or in a sheet at the lower edge. A press or a typed letter opens the list; a chosen row
 * comes back through `choose`, which closes the list where needed and tells the caller. The caller
 * owns the items, the selection and the search text, while the component itself keeps just whether
 * the list is open and whether it was opened by typing. Closing goes through `close`, so that both
 * states are reset together and `onClosed` is called.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import X from 'lucide-react-native/icons/x';
import {
  type ComponentType,
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { Pressable, type TextProps, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { KeyPress } from '#/device/keyboard';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { useFieldMessage } from '../Field';
import { Icon } from '../Icon';
import { inputLook } from '../inputLook';
import { Modal } from '../layers/Modal';
import { popups } from '../layers/popups';
import type { Anchor } from '../layers/popups.types';
import { LayerTitle } from '../layers/ResponsiveLayer';
import { SheetHandle } from '../layers/SheetHandle';
import { sayInRow, useRowName } from '../rowName';
import { Text } from '../Text';
import { useIsTouch } from '../viewport';
import { chipKeys, focusLastChip } from './chipKeys';
import { type ComboboxItem, type ComboboxNewItem, isNewComboboxItem, newItemSymbol } from './comboboxItem';
import { OptionList } from './OptionList';
import type { RenderItem } from './OptionRow';
import { triggerKeys } from './triggerKeys';

/** The props that all pickers have. */
export type PickerProps = {
  /**
   * Gives the caller nothing but `focus`, which goes to the trigger.
   */
  ref?: Ref<{ focus: () => void }>;
  /** The accessible name; the visible label belongs to the field around the picker. */
  label: string;
  placeholder?: string;
  searchPlaceholder?: string;
  /**
   * Offered only with an `onPress` and without `isHidden`.
   */
  newItem?: ComboboxNewItem;
  /**
   * Not asked about the entry that creates an item, which has `newItem.isDisabled` for this.
   */
  isItemDisabled?: (item: ComboboxItem) => boolean;
  textComponent?: ComponentType<TextProps>;
  /** What was typed means no row alone: none is marked for Enter, as long as arrows lead to none. */
  isNoneMeant?: boolean;
  /** A line above the rows. */
  notice?: ReactNode;
  /** Draws one row of the list. */
  children?: RenderItem;
  /** The height of each row, if that is more than one line. */
  itemHeight?: number;
  /**
   * Replaces the whole frame, including chips, clear button and chevron. The props must reach one
   * element: the popup is placed beside their `ref`, and the focus returns to it.
   */
  renderTrigger?: (props: PickerTriggerProps, state: { isOpen: boolean }) => ReactNode;
  /** Renders an icon before the name of a chosen item, such as an avatar. */
  renderChosenIcon?: (item: ComboboxItem) => ReactNode;
  /** Renders a chosen item. `onRemove` is undefined in pickers of one item, and in disabled ones. */
  renderChosen?: (item: ComboboxItem, onRemove: (() => void) | undefined) => ReactNode;
  /**
   * Without effect for a disabled picker, or one with `renderTrigger`: `canClear` is false for
   * both.
   */
  clearable?: boolean;
  /** Shows several chosen items on one line: the first, and the number of the others. */
  isCompact?: boolean;
  disabled?: boolean;
  isInvalid?: boolean;
  /**
   * 'filtering' and 'loading' count the same here; undefined counts as 'idle'.
   */
  loadingState?: 'filtering' | 'loading' | 'idle';
  /** Why the items could not be read. */
  error?: unknown;
  className?: string;
  /**
   * Goes to the trigger and to the list; the clear button gets it with `-clear` at its end.
   */
  testID?: string;
};

export type PickerTriggerProps = {
  ref: Ref<never>;
  onPress: () => void;
  onKeyDown: (press: KeyPress) => void;
  disabled: boolean;
  'aria-expanded': boolean;
  'aria-haspopup': 'listbox';
};

type Props = PickerProps & {
  items: readonly ComboboxItem[];
  /**
   * The order matters: a compact picker shows the first one, and Backspace in an empty search
   * removes the last.
   */
  selected: readonly ComboboxItem[];
  isMulti: boolean;
  /**
   * Called without a check whether the item is chosen already, so the caller decides if a second
   * choice takes it out.
   */
  onChoose: (item: ComboboxItem) => void;
  /**
   * Handed to `newItem.onPress` as `selectItem`. It can be called long after the list has closed,
   * once the new item exists.
   */
  onCreated: (item: ComboboxItem) => void;
  onClear: () => void;
  onRemove: (item: ComboboxItem) => void;
  /** A short list has none to be seen until somebody types. */
  search?: { text: string; onChange: (text: string) => void; isHidden?: boolean };
  /** `newItem.onPress` gets the typed text. */
  isTextHandedOver: boolean;
  onClosed?: () => void;
};

/** The base of all pickers: the trigger, the list, and the entry that creates a new item. */
export function BasePicker({
  ref,
  label,
  placeholder = 'اختيار',
  searchPlaceholder,
  newItem,
  isItemDisabled,
  textComponent: ChosenText = Text,
  isNoneMeant,
  notice,
  children: renderItem,
  itemHeight,
  renderTrigger,
  renderChosenIcon,
  renderChosen,
  clearable = true,
  isCompact = false,
  disabled = false,
  isInvalid = false,
  loadingState,
  error,
  className,
  testID,
  items,
  selected,
  isMulti,
  onChoose,
  onCreated,
  onClear,
  onRemove,
  search,
  isTextHandedOver,
  onClosed,
}: Props) {
  const [isOpen, setIsOpen] = useState(false);
  // True from the first typed letter until the list closes. It shows a search that
  // `search.isHidden` would leave out.
  const [isTyping, setIsTyping] = useState(false);
  const triggerRef = useRef<Anchor & { focus: () => void }>(null);
  // The popup is placed beside the whole frame, not beside the pressable part within it, which is
  // narrower when there are chips or buttons.
  const frameRef = useRef<Anchor>(null);
  const chipsRef = useRef<View>(null);
  // Set by the list: its search field, or the listbox itself where there is no search.
  const focusRef = useRef<{ focus: () => void }>(null);
  // The ref is read when `focus` is called, so the handle needs no dependencies.
  useImperativeHandle(ref, () => ({ focus: () => triggerRef.current?.focus() }), []);
  const message = useFieldMessage();
  const rowName = useRowName();
  // Both conditions count: a touch device gets the sheet, and so does a platform without `popups`.
  const isPopup = !useIsTouch() && popups !== undefined;
  const { bottom } = useSafeAreaInsets();

  // Once taken out, a record that isn't here could not be chosen again. Among several it can be one of a filter.
  const isDisabled = disabled || (!isMulti && selected[0]?.isAbsent === true);
  // Runs after a single choice as well as when the user leaves the list, so `onClosed` can't tell
  // the two apart.
  const close = () => {
    setIsOpen(false);
    setIsTyping(false);
    onClosed?.();
  };
  // Read during rendering, before `choose` closes the list. The new item therefore gets the typed
  // text even if `onClosed` empties the search.
  const inputValue = isTextHandedOver ? (search?.text ?? '') : '';
  const isNewOffered = newItem?.onPress !== undefined && !newItem.isHidden;
  const choose = (item: ComboboxItem) => {
    // A list for several stays open for the next choice. The entry for a new item closes it in
    // both kinds of picker, before `onPress` runs.
    if (!isMulti || isNewComboboxItem(item)) close();
    if (isNewComboboxItem(item)) newItem?.onPress?.({ inputValue, selectItem: onCreated });
    else onChoose(item);
  };

  // With chips the trigger beside them stays empty, since its text would repeat them.
  const hasChips = isMulti && !renderTrigger && selected.length > 0;
  const canClear = clearable && !renderTrigger && !isDisabled && selected.length > 0;
  // With a hidden search, "7" and the default '' return at once and leave the list as it is,
  // whereas a letter of any script goes on.
  const openByTyping = (letter = '') => {
    // A digit that was meant for the amount beside a currency must choose none.
    if (search?.isHidden && !/\p{L}/u.test(letter)) return;
    // What was searched before, without choosing, isn't what somebody types now.
    search?.onChange('');
    setIsTyping(true);
    setIsOpen(true);
  };
  // In a list that is open already, the search appears before the browser writes the letter.
  useLayoutEffect(() => {
    // Runs when typing begins, not for each further letter, so the focus isn't pulled back while
    // somebody types.
    if (isTyping) focusRef.current?.focus();
  }, [isTyping]);
  // Shared by the built-in trigger and `renderTrigger`. Letters open the list only in a popup with
  // a search, and a key handler that doesn't apply is left undefined.
  const trigger = {
    ref: triggerRef as Ref<never>,
    // Leaves `isTyping` alone, so a press shows a short list without its search.
    onPress: () => setIsOpen(true),
    ...triggerKeys({
      onType: isPopup && search && !isDisabled ? openByTyping : undefined,
      onClear: canClear ? onClear : undefined,
      onBack: hasChips ? () => focusLastChip(chipsRef.current) : undefined,
    }),
    disabled: isDisabled,
    'aria-expanded': isOpen,
    'aria-haspopup': 'listbox',
  } as const;
  // `place` counts within `selected`. A place without an item removes nothing.
  const keys = chipKeys(
    (place) => selected[place] && onRemove(selected[place]),
    () => triggerRef.current?.focus(),
  );
  // A `renderChosen` that returns null or undefined for an item falls back to the usual chip.
  const drawChosen: typeof renderChosen = (item, onRemove) =>
    renderChosen?.(item, onRemove) ?? (
      <Chip item={item} icon={renderChosenIcon?.(item)} text={ChosenText} onRemove={onRemove} />
    );
  // Gets no `onRemove`, since the frame has a clear button for a single item. If nothing is drawn,
  // the plain text takes its place.
  const drawnAlone = !isMulti && selected[0] && renderChosen?.(selected[0], undefined);
  // Two chairs give "A1، A2". The key stands in for a missing `textValue`, but not for an empty
  // one: a single item with an empty text makes this '', and the trigger then shows dots instead
  // of the placeholder.
  const chosenText = selected.map((item) => item.textValue ?? item.key).join('، ');

  // Only the element is made here. It is mounted while `isOpen`, so each opening starts with a new
  // mark and none of the former key presses.
  const list = (
    <OptionList
      items={isNewOffered ? [newItemSymbol, ...items] : items}
      selected={selected}
      isItemDisabled={(item) =>
        isNewComboboxItem(item) ? Boolean(newItem?.isDisabled) : (isItemDisabled?.(item) ?? false)
      }
      onChoose={choose}
      onRemoveLast={
        isMulti
          ? () => {
              // The list calls this without knowing whether anything is chosen; with an empty
              // selection nothing happens.
              const last = selected.at(-1);
              if (last) onRemove(last);
            }
          : undefined
      }
      onLeave={close}
      isNoneMeant={isNoneMeant}
      notice={notice}
      search={search && (isTyping || !search.isHidden) ? { ...search, placeholder: searchPlaceholder } : undefined}
      onType={isPopup ? openByTyping : undefined}
      label={label}
      isLoading={loadingState === 'filtering' || loadingState === 'loading'}
      hasFailed={Boolean(error)}
      newItemText={newItem?.textValue({ inputValue: search?.text ?? '' }) ?? ''}
      isHeightKept={!isPopup}
      textComponent={ChosenText}
      renderItem={renderItem}
      itemHeight={itemHeight}
      focusRef={focusRef as Ref<never>}
      testID={testID}
    />
  );
  // Both kinds of layer get the same props, so focus enters at `focusRef` and returns to the
  // trigger in either.
  const layer = {
    isOpen,
    onClose: close,
    title: sayInRow(label, rowName),
    initialFocusRef: focusRef,
    finalFocusRef: triggerRef,
  };

  return (
    <>
      {renderTrigger ? (
        renderTrigger(trigger, { isOpen })
      ) : (
        <View
          ref={frameRef as Ref<never>}
          className={mergeClasses(
            inputLook({ isInvalid, isDisabled, isFocused: isOpen }),
            'h-auto min-h-11 flex-row items-center p-0',
            'focus-within:border-primary-600 focus-within:outline-2 focus-within:outline-primary-200',
            className,
          )}
        >
          {hasChips && (
            <View
              ref={chipsRef}
              className={mergeClasses(
                'max-w-[80%] shrink flex-row gap-2 py-0.5 ps-3',
                isCompact ? 'items-center' : 'flex-wrap',
              )}
              {...keys}
            >
              {(isCompact ? selected.slice(0, 1) : selected).map((item) => (
                <View key={item.key} className="min-w-0 shrink">
                  {drawChosen(item, isDisabled || isCompact ? undefined : () => onRemove(item))}
                </View>
              ))}
              {isCompact && selected.length > 1 && <More count={selected.length - 1} />}
            </View>
          )}
          <Pressable
            {...trigger}
            role={'combobox' as never}
            aria-label={chosenText ? `${label}: ${chosenText}` : label}
            {...{ 'aria-invalid': isInvalid, 'aria-keyshortcuts': canClear ? 'Delete' : undefined }}
            {...message}
            testID={testID}
            className="min-h-10 min-w-4 flex-1 flex-row items-center gap-2 self-stretch rounded-md ps-3 web:shadow-none web:outline-none"
          >
            {/* Hidden from screen readers, since the label names what is chosen. */}
            <View aria-hidden={Boolean(chosenText)} className="min-w-0 flex-1 flex-row items-center gap-2">
              {!isMulti && selected[0] && renderChosenIcon?.(selected[0])}
              {drawnAlone}
              {!hasChips && !drawnAlone && (
                <ChosenText numberOfLines={1} className={mergeClasses('flex-1', !chosenText && 'text-typography-500')}>
                  {chosenText || (selected.length > 0 ? '...' : placeholder)}
                </ChosenText>
              )}
            </View>
          </Pressable>
          {canClear && (
            <Pressable
              role="button"
              // Tab leads from field to field; the keyboard has Delete for this.
              tabIndex={-1}
              aria-label={`تفريغ ${label}`}
              testID={testID && `${testID}-clear`}
              onPress={() => {
                onClear();
                // The button disappears once nothing is selected and would take the focus with it.
                // On a sheet device the focus stays where it is.
                if (isPopup) triggerRef.current?.focus();
              }}
              className="h-10 w-9 items-center justify-center"
            >
              <Icon as={X} className="size-4 text-typography-600" />
            </Pressable>
          )}
          <Pressable
            aria-hidden
            tabIndex={-1}
            disabled={isDisabled}
            onPress={trigger.onPress}
            className="py-2 ps-1 pe-3"
          >
            <Icon as={ChevronDown} className="size-5 text-typography-600" />
          </Pressable>
        </View>
      )}
      {isPopup && popups ? (
        <popups.Panel
          {...layer}
          anchorRef={renderTrigger ? triggerRef : frameRef}
          placement="bottom right"
          className="w-72 min-w-[var(--radix-popover-trigger-width)]"
        >
          {isOpen && list}
        </popups.Panel>
      ) : (
        <Modal {...layer} placement="bottom">
          <SheetHandle>
            <LayerTitle title={label} about={rowName} onClose={close} />
          </SheetHandle>
          {isOpen && list}
          <View style={{ height: bottom + 8 }} />
        </Modal>
      )}
    </>
  );
}

/**
 * Counts the items without a chip: five chosen ones show one chip and "+4".
 */
const More = ({ count }: { count: number }) => (
  <Text className="text-sm text-typography-700">+{useLocale().numberFormatter.format(count)}</Text>
);

/**
 * Without `onRemove` the chip has no button, and its end gets the wider padding instead.
 */
type ChipProps = { item: ComboboxItem; icon: ReactNode; text: ComponentType<TextProps>; onRemove?: () => void };

/**
 * Unlike the trigger's text, a chip shows dots for a missing name, not the key.
 */
const Chip = ({ item, icon, text: ChipText, onRemove }: ChipProps) => (
  <View
    className={mergeClasses(
      'h-9 flex-row items-center gap-1.5 rounded-full bg-background-200',
      icon ? 'ps-1.5' : 'ps-3',
      onRemove ? 'pe-1.5' : 'pe-3',
    )}
  >
    {icon}
    <ChipText numberOfLines={1} className="max-w-40 shrink text-sm">
      {item.textValue || '...'}
    </ChipText>
    {onRemove && (
      <Pressable
        role="button"
        tabIndex={-1}
        aria-label={`إزالة ${item.textValue ?? ''}`}
        hitSlop={10}
        onPress={onRemove}
        className="size-6 items-center justify-center rounded-full web:hover:bg-background-300"
      >
        <Icon as={X} className="size-3.5 text-typography-600" />
      </Pressable>
    )}
  </View>
);
