/*
 * Asks for each tab of a lab's account whether it would be empty without filters, and gathers the
 * answers under the tabs' names. Each check gets its own unfiltered query and is told only about
 * its own tab's filters.
 */
import { useMemo } from 'react';
import { useOrganization } from '#/library/user/organizationContext';
import { useIsTabCompletelyEmpty } from '../accounts/useIsTabCompletelyEmpty';
import { hasTabFilters, type LabPageState, type LabTab } from './labPage';
import { createBuildLabTransactionsQuery } from './payments/labPayments';
import { createBuildLabWorkItemsQuery } from './workItems/createBuildLabWorkItemsQuery';

/** Which tabs of a lab's account have no rows, even without filters. */
export const useEmptyLabTabs = (labId: string, state: LabPageState): Record<LabTab, boolean> => {
  const { organizationId } = useOrganization();
  // The query builder is memoized so that it changes only with the lab or the organization, not on
  // each render.
  const workItems = useIsTabCompletelyEmpty({
    buildUnfilteredQuery: useMemo(
      () => createBuildLabWorkItemsQuery({ labId, organizationId }),
      [labId, organizationId],
    ),
    name: 'lab:any-work',
    hasActiveFilters: hasTabFilters(state, 'work-items'),
  });
  const transactions = useIsTabCompletelyEmpty({
    buildUnfilteredQuery: useMemo(
      () => createBuildLabTransactionsQuery({ organizationId, labId }),
      [organizationId, labId],
    ),
    name: 'lab:any-payments',
    hasActiveFilters: hasTabFilters(state, 'transactions'),
  });
  // Keeps the same object until one of the two answers changes, so that it can be passed on
  // without causing renders.
  return useMemo(() => ({ 'work-items': workItems, transactions }), [workItems, transactions]);
};
