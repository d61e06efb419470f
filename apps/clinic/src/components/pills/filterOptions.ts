import { useRef } from 'react';
import { useLocale } from '#/library/locale/LocaleProvider';

/** A list to filter by, searched by what is typed, as `useDatabaseList` gives it. */
export type FilterOptions<Item> = {
  items: readonly Item[];
  inputValue: string;
  onInputChange: (text: string) => void;
  loadingState: 'loading' | 'idle';
  loadMore?: () => unknown;
};

export const toggleId = <Id>(selected: readonly Id[], id: Id): Id[] =>
  selected.includes(id) ? selected.filter((other) => other !== id) : [...selected, id];

/** What a pill says: the name of the one thing that is chosen, or how many are. */
export const useChosenText = <Item extends { key: string | null; textValue: string }>(
  label: string,
  selected: readonly (string | null)[],
  { items, inputValue = '' }: { items: readonly Item[]; inputValue?: string },
) => {
  const { numberFormatter } = useLocale();
  // What a search lists may not hold what is chosen.
  const names = useRef<ReadonlyMap<string | null, string>>(new Map());
  if (!inputValue) names.current = new Map(items.map(({ key, textValue }) => [key, textValue]));
  const [only] = selected;
  if (only === undefined) return { text: label, label, isActive: false };
  const name = selected.length === 1 && names.current.get(only);
  const text = name || `${label} (${numberFormatter.format(selected.length)})`;
  return { text, label: name ? `${label}: ${name}` : text, isActive: true };
};
