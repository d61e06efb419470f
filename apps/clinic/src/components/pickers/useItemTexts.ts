import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useId, useMemo, useRef } from 'react';
import { queryClient } from '#/library/signedIn/queryClient';
import type { ComboboxItem } from './comboboxItem';

type Looked = { textValue?: string; [field: string]: unknown };
/** Gives undefined for a record that this device doesn't have: nobody could choose that again. */
export type LookUpText = (item: ComboboxItem) => Looked | undefined | Promise<Looked | undefined>;

const ABSENT: Looked = { textValue: '(غير متاح لك)', isAbsent: true };

/** Looks up the texts of chosen items that have only a key, because the list hasn't loaded them yet. */
export const useItemTexts = (selected: readonly ComboboxItem[], lookUp: LookUpText | undefined) => {
  const id = useId();
  const unnamed = selected.filter((item) => item.textValue === undefined);
  const { data } = useQuery(
    {
      queryKey: ['picker', 'itemName', id, ...unnamed.map(({ key }) => key)],
      queryFn: async () =>
        new Map(await Promise.all(unnamed.map(async (item) => [item.key, (await lookUp?.(item)) ?? ABSENT] as const))),
      enabled: Boolean(lookUp) && unnamed.length > 0,
      placeholderData: keepPreviousData,
      staleTime: Number.POSITIVE_INFINITY,
      networkMode: 'always',
    },
    queryClient,
  );
  const isLookedUp = lookUp !== undefined;
  const known = useRef(new Map<string | null, Looked>());
  return useMemo(() => {
    for (const [key, text] of data ?? []) known.current.set(key, text);
    return (item: ComboboxItem): ComboboxItem => {
      const found = known.current.get(item.key);
      // It may have arrived since: then the list has it.
      if (found === ABSENT && item.textValue !== undefined) return item;
      if (found) return { ...item, ...found, textValue: item.textValue ?? found.textValue };
      // While the text is being looked up, nothing is shown: the key means nothing to people.
      return isLookedUp ? { ...item, textValue: item.textValue ?? '' } : item;
    };
  }, [data, isLookedUp]);
};
