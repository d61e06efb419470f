import { foldText, foldWords, holdsWords } from '@quorvelane/domain/arabic';

/** An item of a picker. Further fields are passed on. */
export type ComboboxItem = {
  /** Null for an entry that means no choice. */
  key: string | null;
  textValue?: string;
  type?: string;
  /** Whether this device doesn't have the chosen record, as where its user may not read it. */
  isAbsent?: boolean;
  [field: string]: unknown;
};

/** The entry that creates an item that the list lacks. */
export type ComboboxNewItem = {
  textValue: (state: { inputValue: string }) => string;
  /** Creates the item and hands it to `selectItem`. */
  onPress?: (state: { inputValue: string; selectItem: (item: ComboboxItem) => void }) => void;
  isDisabled?: boolean;
  isHidden?: boolean;
};

/** The text of such an entry: "إضافة وسم جديد..." while nothing is typed. */
export const newItemText =
  (adding: string) =>
  (typed?: string): string =>
    typed ? `${adding} باسم "${typed}"` : `${adding}...`;

type Adding = Pick<ComboboxNewItem, 'onPress' | 'isDisabled'> & { text: (typed?: string) => string };

/** The entry that creates an item with the typed name. It is hidden if an item has exactly that name. */
export const newItemFor = (
  { items, inputValue }: { items: readonly ComboboxItem[]; inputValue: string },
  { text, ...entry }: Adding,
): ComboboxNewItem => {
  const typed = inputValue.trim();
  return {
    ...entry,
    textValue: () => text(typed),
    isHidden: typed !== '' && items.some(({ textValue }) => textValue?.trim() === typed),
  };
};

/** The placeholder in a list for the entry that creates an item. */
export const newItemSymbol: ComboboxItem = { key: '__new_item__', type: 'new' };
export const isNewComboboxItem = (item: ComboboxItem | null | undefined) => item === newItemSymbol;
export const isGroupHeader = (item: ComboboxItem | null | undefined) => item?.type === 'group_header';

export type Searchable = 'auto' | 'always' | 'never';
const MIN_SEARCHABLE_COUNT = 10;

export const isSearchOffered = (searchable: Searchable, count: number, minimum = MIN_SEARCHABLE_COUNT) =>
  searchable === 'always' || (searchable === 'auto' && count >= minimum);

/** The items whose text contains each typed word, ignoring spelling variants, and always the entry that creates one. */
export const filterItems = <Item extends ComboboxItem>(items: readonly Item[], typed: string): readonly Item[] => {
  if (!typed.trim()) return items;
  const words = foldWords(typed);
  return items.filter((item) => isNewComboboxItem(item) || holdsWords(foldText(item.textValue ?? ''), words));
};

/** The items of a short list with a word that begins as typed, and all below a heading with one. */
export const filterBeginnings = <Item extends ComboboxItem>(items: readonly Item[], typed: string): readonly Item[] => {
  if (!typed.trim()) return items;
  const words = foldWords(typed);
  const doesBegin = ({ textValue = '' }: Item) => {
    const own = foldWords(textValue);
    return words.every(([word, bare]) => own.some(([whole, rest]) => whole.startsWith(word) || rest.startsWith(bare)));
  };
  let isGroupMeant = false;
  return items.filter((item) => {
    if (isGroupHeader(item)) isGroupMeant = doesBegin(item);
    return isGroupMeant || doesBegin(item);
  });
};

/** Adds the entry for no choice at the top of a searched list, if it matches the typed text, too. */
export const withNullOption = <Item extends ComboboxItem>(
  { items, inputValue }: { items: readonly Item[]; inputValue: string },
  option: { textValue: string } | null | undefined | false,
): readonly ComboboxItem[] => (option ? [...filterItems([{ ...option, key: null }], inputValue), ...items] : items);

/** The index of the next item that can be chosen; `from` if there is none. */
export const nextSelectable = (
  items: readonly ComboboxItem[],
  isDisabled: (item: ComboboxItem) => boolean,
  from: number,
  direction: 1 | -1,
) => {
  for (let index = from + direction; index >= 0 && index < items.length; index += direction) {
    const item = items[index];
    if (item && !isDisabled(item)) return index;
  }
  return from;
};

/** The selection with an item of this key added at its end, or without it; each key once. */
export const toggleItem = (selected: readonly ComboboxItem[], item: ComboboxItem) =>
  selected.some(({ key }) => key === item.key) ? selected.filter(({ key }) => key !== item.key) : [...selected, item];

export const withoutDuplicates = (items: readonly ComboboxItem[]) =>
  items.filter((item, index) => items.findIndex(({ key }) => key === item.key) === index);
