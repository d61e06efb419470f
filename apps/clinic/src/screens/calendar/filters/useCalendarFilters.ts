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
 * The calendar's filters. The address of its tab holds them, and they are restored when the user returns without them.
 * Only the calendar's screen calls this, and passes them on.
 */
export const useCalendarFilters = () => {
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  // Filters name patients and doctors of one clinic, and were chosen by one user.
  const owner = `${userId}:${organizationId}`;
  useRestoreUrlStateOnFocus({
    storageKey: `calendarFilters:${owner}`,
    parsers: appointmentFiltersParsersByUrlKey,
    clinicId: owner,
    isIntentKey: isBookingParam,
    buildRestore: buildAppointmentsRestore(organizationId),
    onRemember: rememberCalendarSelection(organizationId),
  });
  // The shown days are remembered for all clinics together.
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
