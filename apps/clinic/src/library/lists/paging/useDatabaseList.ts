import { foldText, foldWords, holdsWords, withoutArticle } from '@quorvelane/domain/arabic';
import { useIsFocused } from 'expo-router';
import { useMemo, useState } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { type DatabaseListSource, loadDatabaseListPage } from './loadDatabaseListPage';
import { useDebouncedValue } from './useDebouncedValue';
import { usePagination } from './usePagination';
import { useReload } from './useReload';
import { useWatchQuery } from './useWatchQuery';

const PAGE_SIZE = 70;
const EVERYTHING = Number.MAX_SAFE_INTEGER;

type Options<Row, Extra> = DatabaseListSource<Row, Extra> & {
  key: readonly unknown[];
  pageSize?: number;
  /** False while nobody sees the list, as in a closed dialog. */
  shouldWatch?: boolean;
};

const TYPING_SETTLES_MS = 150;

/** Debounced: not every letter starts a search. An emptied field takes effect at once. */
const useSettledText = (text: string): string => {
  const settled = useDebouncedValue(text, TYPING_SETTLES_MS);
  return text ? settled : '';
};

/**
 * The loaded items that hold each typed word, however it is spelled: first what is called just so, then what begins so,
 * then what does but for an article. Their texts are folded once, so each letter is answered at once.
 */
const useFound = <Item extends { textValue: string }>(items: Item[], typed: string): Item[] => {
  const query = foldText(typed.trim());
  const isSearched = query !== '';
  const texts = useMemo(
    () =>
      isSearched
        ? items.map(({ textValue }) => [foldText(textValue), foldText(withoutArticle(textValue))] as const)
        : [],
    [items, isSearched],
  );
  return useMemo(() => {
    if (!isSearched) return items;
    const found: [same: Item[], beginning: Item[], beginningBare: Item[], others: Item[]] = [[], [], [], []];
    const words = foldWords(typed.trim());
    const bareQuery = foldText(withoutArticle(typed.trim()));
    const placeOf = (text: string, bare: string) => {
      if (text === query || bare === bareQuery) return 0;
      if (text.startsWith(query)) return 1;
      return bare.startsWith(bareQuery) ? 2 : 3;
    };
    for (const [index, item] of items.entries()) {
      const [text = '', bare = ''] = texts[index] ?? [];
      if (holdsWords(text, words)) found[placeOf(text, bare)].push(item);
    }
    return found.flat();
  }, [items, texts, isSearched, query, typed]);
};

/**
 * Rows of the local database as the items of a picker or of a list, searched by its own query; with `autoFilter` they
 * are all read at once, and searched by their texts.
 *
 *     const doctors = useDatabaseList({ key: ['doctors', organizationId], autoFilter: true, buildQuery, getTextValueWithExtraPropsForItem });
 *     <ComboBox label="الطبيب" {...doctors} />
 */
export const useDatabaseList = <Row extends object, Extra extends { textValue: string }>({
  key,
  pageSize = PAGE_SIZE,
  shouldWatch = true,
  ...source
}: Options<Row, Extra>) => {
  const system = useSystem();
  const isFocused = useIsFocused();
  const [inputValue, onInputChange] = useState('');
  const typed = source.autoFilter ? inputValue : '';
  const filterText = useSettledText(source.autoFilter ? '' : inputValue);
  const isTyping = !source.autoFilter && filterText !== inputValue;

  const { items, isLoading, hasNextPage, isFetching, error, refetch, fetchNextPage } = usePagination({
    key: [...key, filterText],
    pageSize: source.autoFilter ? EVERYTHING : pageSize,
    isLocal: true,
    load: (request) => loadDatabaseListPage(system, source, filterText, request),
  });
  const reload = useReload({ isFetching, refetch });
  useWatchQuery({
    onResult: reload,
    buildQuery: (db) => source.buildQuery(db, system.dialect, system.dbHelpers, filterText),
    isEnabled: shouldWatch && isFocused,
  });

  return {
    items: useFound(items, typed),
    inputValue,
    onInputChange,
    /** Also "loading" while the rows of another key or text are still shown: they must not be chosen from. */
    loadingState: isLoading || isTyping ? ('loading' as const) : ('idle' as const),
    hasMore: hasNextPage,
    error,
    loadMore: fetchNextPage,
    reload,
  };
};
