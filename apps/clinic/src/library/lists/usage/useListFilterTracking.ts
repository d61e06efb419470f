/*
 * Returns a callback that sends one 'list:filtered' event per field that differs between two
 * states of a list's filters, and none for a list without a name.
 */
import { useCallback } from 'react';
import { useTracking } from '#/library/tracking/useTracking';
import { changedFilterFields, countActiveFilterFields, type FilterFieldOptions } from './filterFields';

type Filters = Readonly<Record<string, unknown>>;

/** To be called with the filters before and after each change. */
export const useListFilterTracking = (list: string | null | undefined, options?: FilterFieldOptions) => {
  const { trackEvent } = useTracking();
  // A new options object makes a new callback; a constant such as DATE_RANGE_FILTERS keeps it the
  // same.
  return useCallback(
    (previous: Filters, next: Filters) => {
      if (!list) return;
      // Counted once from the new state, so the events of one change share the number.
      const activeCount = countActiveFilterFields(next, options);
      for (const filter of changedFilterFields(previous, next, options)) {
        trackEvent('list:filtered', { list, filter, activeCount });
      }
    },
    [list, options, trackEvent],
  );
};
