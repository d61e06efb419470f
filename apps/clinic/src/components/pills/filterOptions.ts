import { useRef } from 'react';
import { useLocale } from '#/library/locale/LocaleProvider';

/** The options of a filter with their search, as `useDatabaseList` returns them. */
export type FilterOptions<Item> = {
  items: readonly Item[];
  inputValue: string;
  onInputChange: (text: string) => void;
  loadingState: 'loading' | 'idle';
  /** Why the items could not be read. */
  error?: unknown;
  loadMore?: () => unknown;
};

export const toggleId = <Id>(selected: readonly Id[], id: Id): Id[] =>
  selected.includes(id) ? selected.filter((other) => other !== id) : [...selected, id];

/** The text of a filter's pill: the name of the only chosen item, or the number of several. */
export const useChosenText = <Item extends { key: string | null; textValue: string }>(
  label: string,
  selected: readonly (string | null)[],
  { items, inputValue = '' }: { items: readonly Item[]; inputValue?: string },
) => {
  const { numberFormatter } = useLocale();
  // Kept during a search, whose results may not include the chosen item.
  const names = useRef<ReadonlyMap<string | null, string>>(new Map());
  if (!inputValue) names.current = new Map(items.map(({ key, textValue }) => [key, textValue]));
  const [only] = selected;
  if (only === undefined) return { text: label, label, isActive: false };
  const name = selected.length === 1 && names.current.get(only);
  const text = name || `${label} (${numberFormatter.format(selected.length)})`;
  return { text, label: name ? `${label}: ${name}` : text, isActive: true };
};
