import type { ComboboxItem } from '../pickers/comboboxItem';

/** The item of a stored key; one that isn't in the list yet consists of its key alone. */
export const itemOfKey = (items: readonly ComboboxItem[], key: string | null | undefined): ComboboxItem | null =>
  key ? (items.find((item) => item.key === key) ?? { key }) : null;

export const itemsOfKeys = (items: readonly ComboboxItem[], keys: unknown): ComboboxItem[] =>
  Array.isArray(keys) ? keys.map((key: string | null) => items.find((item) => item.key === key) ?? { key }) : [];

export const keysOf = (items: readonly ComboboxItem[]) => items.map(({ key }) => key);
