import type { LegendListRef } from '@legendapp/list/react-native';
import Search from 'lucide-react-native/icons/search';
import {
  type ComponentType,
  type ReactNode,
  type Ref,
  useEffect,
  useId,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { TextInput, type TextProps, useWindowDimensions, View } from 'react-native';
import { useIsClinicArriving } from '#/library/data/liveQueries';
import { Icon } from '../Icon';
import { holdKeys } from '../layers/heldKeys';
import { LegendList } from '../lists/LegendList';
import { NothingMatches } from '../lists/NothingMatches';
import { placeholderLook } from '../placeholderLook';
import { Text } from '../Text';
import { useIsTouch } from '../viewport';
import { type ComboboxItem, isGroupHeader, isNewComboboxItem, nextSelectable } from './comboboxItem';
import { OptionRow, type RenderItem, ROW_HEIGHT } from './OptionRow';
import { triggerKeys } from './triggerKeys';

const MOST_ROWS = 8;

/** Whoever types on without looking makes no longer pause. */
const PAUSE_MS = 1000;
const isJustNow = (time: number) => Date.now() - time < PAUSE_MS;

type OptionListProps = {
  /** The entry that creates an item comes first, so that ArrowDown doesn't reach it by mistake. It is drawn last. */
  items: readonly ComboboxItem[];
  selected: readonly ComboboxItem[];
  isItemDisabled: (item: ComboboxItem) => boolean;
  onChoose: (item: ComboboxItem) => void;
  /** Removes the last chosen item; called for Backspace in an empty search field. Only where several can be chosen. */
  onRemoveLast?: () => void;
  /** Closes the list for Tab, which leads on to the next field. */
  onLeave: () => void;
  isNoneMeant?: boolean;
  notice?: ReactNode;
  /** Undefined for lists without a search. */
  search?: { text: string; onChange: (text: string) => void; placeholder?: string; isHidden?: boolean };
  /** Called for a letter in a list without a search. */
  onType?: (letter?: string) => void;
  label: string;
  isLoading?: boolean;
  /** The items could not be read. */
  hasFailed?: boolean;
  newItemText: string;
  /** Keeps the height of a list at the screen's lower edge, so that its search field doesn't move during typing. */
  isHeightKept?: boolean;
  textComponent?: ComponentType<TextProps>;
  renderItem?: RenderItem;
  itemHeight?: number;
  /** Takes the focus when the list opens. */
  focusRef: Ref<never>;
  testID?: string;
};

type Key = Record<'preventDefault' | 'stopPropagation', () => void> & {
  key: string;
  repeat: boolean;
  nativeEvent: unknown;
};

/** A virtualised list of options with a search field. The focus stays in that field; arrow keys mark an option. */
export function OptionList({
  items,
  selected,
  isItemDisabled,
  onChoose,
  onRemoveLast,
  onLeave,
  isNoneMeant = false,
  notice,
  search,
  onType,
  label,
  isLoading = false,
  hasFailed = false,
  newItemText,
  isHeightKept = false,
  textComponent = Text,
  renderItem,
  itemHeight = ROW_HEIGHT,
  focusRef,
  testID,
}: OptionListProps) {
  const id = useId();
  const list = useRef<LegendListRef>(null);
  const { height } = useWindowDimensions();
  const isDisabled = (item: ComboboxItem) => isGroupHeader(item) || isItemDisabled(item);
  const isSelected = (item: ComboboxItem) => selected.some(({ key }) => key === item.key);

  const typed = search?.text ?? '';
  const firstFound = () => items.findIndex((item) => !isNewComboboxItem(item) && !isDisabled(item));
  const start = () => {
    // While loading, the rows may still belong to the former text.
    if (isLoading) return -1;
    // A second Enter neither removes one of several, nor takes another in place of one who is further down.
    if (!typed && selected.length > 0)
      return onRemoveLast ? -1 : items.findIndex((item) => isSelected(item) && !isDisabled(item));
    if (isNoneMeant) return -1;
    // The first match is marked, so that Enter chooses it.
    const found = firstFound();
    return found >= 0 ? found : nextSelectable(items, isDisabled, -1, 1);
  };
  const [marked, setMarked] = useState(start);
  const isTouch = useIsTouch();
  /** The mark follows the mouse, or the device has no keyboard: it needs no outline. */
  const [isPointed, setIsPointed] = useState(isTouch);
  /** The Enter or Tab that was pressed while the results were loading. What is typed after it is for the next field. */
  const [awaited, setAwaited] = useState<Key>();
  useEffect(() => awaited && holdKeys(awaited.key === 'Tab' ? awaited.nativeEvent : undefined), [awaited]);
  /** When Enter or Tab was pressed last, and when something was typed that wasn't for the search any more. */
  const enteredAt = useRef(0);
  const typedOnAt = useRef(0);
  /** Where Enter has chosen nothing, the amount that follows the name would search for somebody else. */
  const isForNextField = (text: string) => {
    const added = typed && text.startsWith(typed) ? text.slice(typed.length) : '';
    // Digits right behind a letter belong to no name, however long the money was counted.
    const isBehindName = enteredAt.current > 0 && /\p{L}$/u.test(typed) && /^\p{N}/u.test(added);
    const isAmount = isBehindName || (isJustNow(enteredAt.current) && /^[^\p{L}\s]/u.test(added));
    if (awaited || !added || !(isAmount || isJustNow(typedOnAt.current))) return false;
    typedOnAt.current = Date.now();
    return true;
  };
  const choose = (item: ComboboxItem) => {
    // A list for several stays open: what follows is the search for another.
    enteredAt.current = 0;
    onChoose(item);
  };
  /** The item to which the user has moved the mark, and the text that was typed then. */
  const reached = useRef<{ key: string | null | undefined; typed: string }>(undefined);
  const reach = (index: number) => {
    setMarked(index);
    reached.current = isLoading ? undefined : { key: items[index]?.key, typed };
  };
  const findReached = () =>
    isLoading || reached.current?.typed !== typed
      ? -1
      : items.findIndex((item) => item.key === reached.current?.key && !isDisabled(item));
  // New results move the mark to the first match. A colleague's change to the same results leaves it on its item.
  // A layout effect: Enter and Tab would find rows without a mark, and do nothing, if they came before a plain one.
  const shown = items.map(({ key }) => key).join();
  // biome-ignore lint/correctness/useExhaustiveDependencies: only new results move the mark
  useLayoutEffect(() => {
    const kept = findReached();
    const index = kept >= 0 ? kept : start();
    setMarked(index);
    if (kept < 0) {
      reached.current = undefined;
      setIsPointed(isTouch);
    }
    const item = items[index];
    if (isLoading || !awaited) return;
    setAwaited(undefined);
    // A key that came before the results meant one of them, and adds nothing.
    if (item && !isNewComboboxItem(item)) choose(item);
    else enteredAt.current = Date.now();
  }, [shown, typed, isLoading, isNoneMeant]);

  const newItem = isNewComboboxItem(items[0]) ? items[0] : undefined;
  const before = newItem ? 1 : 0;
  const listed = useMemo(() => items.slice(before), [items, before]);
  const mark = (index: number) => {
    reach(index);
    setIsPointed(false);
    if (index >= before) void list.current?.scrollIndexIntoView({ index: index - before, animated: false });
  };
  const keyboard = {
    // In the capture phase, since text fields stop the event.
    onKeyDownCapture: (event: Key) => {
      const item = items[marked];
      if (event.key === 'Enter' || event.key === 'Tab') enteredAt.current = Date.now();
      if (event.key === 'Tab' && !isTouch) {
        // The layer would keep the focus.
        event.stopPropagation();
        // What was typed for one item is taken as by Enter, but nothing is added, and nothing is lost.
        if (!typed || onRemoveLast || (search?.isHidden && !item && !isLoading)) return onLeave();
        if (isLoading) setAwaited(event);
        else if (item && !isNewComboboxItem(item)) return choose(item);
      } else if (event.key === 'ArrowDown') mark(nextSelectable(items, isDisabled, Math.max(marked, before - 1), 1));
      else if (event.key === 'ArrowUp') mark(nextSelectable(items, isDisabled, marked, -1));
      else if (event.key === 'Enter' && isLoading) setAwaited(event);
      else if (event.key === 'Enter') {
        // Also without a match, it must not take the focus out of the search.
        if (item && !isDisabled(item)) choose(item);
      } else if (event.key === 'Backspace' && search?.text === '' && onRemoveLast) {
        // Whoever holds the key to erase the search means no more than that.
        if (!event.repeat) onRemoveLast();
      } else return;
      event.preventDefault();
    },
  };
  const activeDescendant = marked >= 0 ? { 'aria-activedescendant': `${id}-${marked}` } : {};
  const heightOf = (rows: number) => Math.min(rows * itemHeight, height / 2);
  const rows = Math.min(items.length, MOST_ROWS);
  const isArriving = useIsClinicArriving();
  // The entry that creates an item doesn't count while what is missing may still come, or may be there unread.
  const isUnsure = isLoading || isArriving || hasFailed;
  const isNothingFound = items.length === 0 || (isUnsure && items.every(isNewComboboxItem));
  // The text without matches takes a row, too: a sheet without room for it would move above the keyboard.
  const lines = rows + (isNothingFound ? 1 : 0);
  const [mostLines, setMostLines] = useState(lines);
  if (lines > mostLines) setMostLines(lines);

  const draw = (item: ComboboxItem, index: number) => (
    <OptionRow
      id={`${id}-${index}`}
      item={item}
      index={index}
      height={itemHeight}
      isSelected={isSelected(item)}
      isFocused={index === marked}
      isReached={index === marked && !isPointed}
      isDisabled={isDisabled(item)}
      inputValue={search?.text ?? ''}
      newItemText={newItemText}
      textComponent={textComponent}
      renderItem={renderItem}
      testID={testID && `${testID}-option-${item.key}`}
      onChoose={() => choose(item)}
      onHover={() => {
        reach(index);
        setIsPointed(true);
      }}
    />
  );

  return (
    <View className="min-h-0 shrink" {...keyboard} {...(!search && triggerKeys({ onType }))}>
      {search && (
        <View className="m-2 h-11 shrink-0 flex-row items-center gap-2 rounded-md bg-background-100 px-3">
          <Icon as={Search} className="size-5 text-typography-500" />
          <TextInput
            ref={focusRef}
            role={'combobox' as never}
            aria-label={search.placeholder ?? 'بحث'}
            aria-expanded
            {...{ 'aria-controls': id, 'aria-autocomplete': 'list', ...activeDescendant }}
            testID={testID && `${testID}-search`}
            placeholder={search.placeholder ?? 'بحث'}
            {...placeholderLook}
            value={search.text}
            onChangeText={(text) => {
              if (isForNextField(text)) return;
              // Somebody searches on: only what follows another Enter can be for the next field.
              enteredAt.current = 0;
              setAwaited(undefined);
              search.onChange(text);
            }}
            submitBehavior="submit"
            // The placeholder is right to left, also if it ends in dots; a typed text has a direction of its own.
            {...(search.text === '' && { dir: 'rtl' })}
            className="h-11 min-w-0 flex-1 text-start font-sans text-base text-typography-900 outline-0"
          />
        </View>
      )}
      {notice}
      <View className="min-h-0 shrink" style={isHeightKept && { height: heightOf(mostLines) }}>
        <View
          ref={search ? undefined : focusRef}
          nativeID={id}
          role={'listbox' as never}
          aria-label={label}
          tabIndex={search ? -1 : 0}
          {...(search ? {} : activeDescendant)}
          className="min-h-0 shrink outline-0"
          style={{ height: heightOf(rows) }}
        >
          <LegendList
            ref={list}
            data={listed}
            extraData={[marked, isPointed, selected]}
            keyExtractor={(item, index) => `${index}:${item.key}`}
            estimatedItemSize={itemHeight}
            // The group's heading above the first option stays visible.
            initialScrollIndex={marked > firstFound() ? marked - before : 0}
            keyboardShouldPersistTaps="handled"
            renderItem={({ item, index }) => draw(item, index + before)}
          />
          {newItem && <View className="border-outline-100 border-t">{draw(newItem, 0)}</View>}
        </View>
        {isNothingFound && (
          <View className="justify-center px-4" style={{ height: ROW_HEIGHT }}>
            <Text role="status" className="text-center text-sm text-typography-500">
              {isLoading ? 'جارٍ البحث…' : hasFailed ? 'تعذّر عرض القائمة' : <NothingMatches />}
            </Text>
          </View>
        )}
      </View>
    </View>
  );
}
