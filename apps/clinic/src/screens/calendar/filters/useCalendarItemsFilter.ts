/*
 * Joins the organization, the filters and the scopes resolved from them into one memoized object,
 * which stays the same until one of the three changes, so that hooks can depend on it.
 */
import { useMemo } from 'react';
import { useOrganization } from '#/library/user/organizationContext';
import type { AppointmentFilters } from './calendarFilters';
import type { CalendarItemsFilter } from './calendarScopes';
import { useCalendarScopes } from './useCalendarScopes';

/** The `CalendarItemsFilter` for the calendar's filters. */
export const useCalendarItemsFilter = (filters: AppointmentFilters) => {
  const { organizationId } = useOrganization();
  const scopes = useCalendarScopes(filters);
  return useMemo<CalendarItemsFilter>(
    () => ({ organizationId, filters, ...scopes }),
    [organizationId, filters, scopes],
  );
};
