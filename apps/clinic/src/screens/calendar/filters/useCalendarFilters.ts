import { useCallback, useMemo } from 'react';
import { useRestoreUrlStateOnFocus } from '#/library/lists/urlState/useRestoreUrlStateOnFocus';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { useListFilterTracking } from '#/library/lists/usage/useListFilterTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { useUser } from '#/library/user/userContext';
import {
  type AppointmentFilters,
  appointmentFiltersParsersByUrlKey,
  byUrlKey,
  defaultFormValues,
  filtersFromUrl,
} from './calendarFilters';
import { buildAppointmentsRestore, rememberCalendarSelection } from './calendarMemory';
import { calendarViewParsers } from './calendarView';
import { useCalendarItemsFilter } from './useCalendarItemsFilter';
import { useCalendarVisibility } from './useCalendarVisibility';
import { isBookingParam } from './useInitialAppointmentFormValues';

const TRACKING = { defaults: defaultFormValues };

/**
 * What the calendar shows of the clinic; the address of its tab holds it, and whoever returns without it gets it
 * back. For the screen alone, which hands it on.
 */
export const useCalendarFilters = () => {
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  // What the filters name is of one clinic, and chosen by one person.
  const owner = `${userId}:${organizationId}`;
  useRestoreUrlStateOnFocus({
    storageKey: `calendarFilters:${owner}`,
    parsers: appointmentFiltersParsersByUrlKey,
    clinicId: owner,
    isIntentKey: isBookingParam,
    buildRestore: buildAppointmentsRestore(organizationId),
    onRemember: rememberCalendarSelection(organizationId),
  });
  // Days are no clinic's.
  useRestoreUrlStateOnFocus({ storageKey: `calendarView:${userId}`, parsers: calendarViewParsers });

  const [state, setState] = useUrlState(appointmentFiltersParsersByUrlKey, owner);
  const filters = useMemo(() => filtersFromUrl(state), [state]);
  const track = useListFilterTracking('calendar', TRACKING);
  const setFilters = useCallback(
    (patch: Partial<AppointmentFilters>) =>
      setState((current) => {
        const before = filtersFromUrl(current);
        track(before, { ...before, ...patch });
        return byUrlKey(patch);
      }),
    [setState, track],
  );

  const itemsFilter = useCalendarItemsFilter(filters);
  return { filters, setFilters, itemsFilter, ...useCalendarVisibility(filters, setFilters) };
};
