import { useIsFocused } from 'expo-router';
import { useState } from 'react';
import { useSystem } from '../../data/liveQueries';
import { type DatabaseListSource, loadDatabaseListPage } from './loadDatabaseListPage';
import { usePagination } from './usePagination';
import { useReload } from './useReload';
import { useSettledText } from './useSettledText';
import { useWatchQuery } from './useWatchQuery';

const PAGE_SIZE = 70;

type Options<Row, Extra> = DatabaseListSource<Row, Extra> & {
  key: readonly unknown[];
  pageSize?: number;
  /** False while nobody sees the list, as in a closed dialog. */
  shouldWatch?: boolean;
};

/**
 * Rows of the local database as the items of a picker or of a list, searched by its own query.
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
  const filterText = useSettledText(inputValue);

  const { items, isLoading, isFetching, error, refetch, fetchNextPage } = usePagination({
    key: [...key, filterText],
    pageSize,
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
    items,
    inputValue,
    onInputChange,
    /** Also "loading" while the rows of another key are still shown: they must not be chosen from. */
    loadingState: isLoading ? ('loading' as const) : ('idle' as const),
    error,
    loadMore: fetchNextPage,
    reload,
  };
};
