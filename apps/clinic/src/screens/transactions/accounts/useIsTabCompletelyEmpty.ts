import { useSystemStatus } from '#/library/data/liveQueries';
import type { BuildListQuery } from '#/library/lists/paging/ListQuery';
import { useIsCompletelyEmpty } from '#/library/lists/paging/useIsCompletelyEmpty';
import { useHasAnyRows } from './useHasAnyRows';

type Tab<Row> = {
  /** The tab's list without filters. Memoise it: it must stay the same function for the same account. */
  buildUnfilteredQuery: BuildListQuery<Row>;
  /** The query's name in performance measurements. */
  name: string;
  hasActiveFilters: boolean;
};

/** Whether a tab of an account has nothing to show by itself, not because of its filters. */
export const useIsTabCompletelyEmpty = <Row>({ buildUnfilteredQuery, name, hasActiveFilters }: Tab<Row>) => {
  const hasRows = useHasAnyRows(buildUnfilteredQuery, name);
  const { isFirstSyncCompleted } = useSystemStatus();
  return useIsCompletelyEmpty({
    isLoading: hasRows === undefined || !isFirstSyncCompleted,
    rowCount: hasRows ? 1 : 0,
    hasActiveFilters,
  });
};
