import { useValue } from '@legendapp/state/react';
import { type Breakpoint, useBreakpoint } from '#/components/viewport';
import { userSetting$ } from '#/library/storage/userSetting';
import { DEFAULT_GROUP_BY, type GroupBy } from './buildRows';
import { DEFAULT_SORT_KEY, type SortKey } from './sortDocuments';

export type ViewMode = 'grid' | 'list';

type ExplorerPreferences = {
  viewMode: Partial<Record<Breakpoint, ViewMode>>;
  /** The width of the grid's cells, in pixels. */
  cellSize: Partial<Record<Breakpoint, number>>;
  sortBy?: SortKey;
  groupBy?: GroupBy;
};

export const explorerPreferences$ = userSetting$<ExplorerPreferences>('explorerPreferences', {
  viewMode: {},
  cellSize: {},
});

/** The layout of documents. It is chosen for each breakpoint, so that narrow and wide windows keep their own. */
export const useExplorerLayoutPreferences = (defaults: { viewMode: ViewMode; cellSize: number }) => {
  const breakpoint = useBreakpoint();
  const { viewMode, cellSize } = useValue(explorerPreferences$);
  return {
    breakpoint,
    viewMode: viewMode[breakpoint] ?? defaults.viewMode,
    setViewMode: (mode: ViewMode) => explorerPreferences$.viewMode[breakpoint].set(mode),
    cellSize: cellSize[breakpoint] ?? defaults.cellSize,
    setCellSize: (pixels: number) => explorerPreferences$.cellSize[breakpoint].set(pixels),
  };
};

const setSortBy = (sortBy: SortKey) => explorerPreferences$.sortBy.set(sortBy);
const setGroupBy = (groupBy: GroupBy) => explorerPreferences$.groupBy.set(groupBy);

/** The order and grouping of documents: one choice for all patients, which the explorer shares with the viewer. */
export const useExplorerOrderPreferences = ({ allowTreatmentGrouping = true } = {}) => {
  const { sortBy = DEFAULT_SORT_KEY, groupBy = DEFAULT_GROUP_BY } = useValue(explorerPreferences$);
  const isAllowed = allowTreatmentGrouping || groupBy !== 'treatment';
  return { sortBy, setSortBy, groupBy: isAllowed ? groupBy : DEFAULT_GROUP_BY, setGroupBy };
};
