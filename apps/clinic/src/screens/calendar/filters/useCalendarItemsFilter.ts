import { useMemo } from 'react';
import { useOrganization } from '#/library/user/organizationContext';
import type { AppointmentFilters } from './calendarFilters';
import type { CalendarItemsFilter } from './calendarScopes';
import { useCalendarScopes } from './useCalendarScopes';

/** All that decides which items the calendar reads, for what it is narrowed to. */
export const useCalendarItemsFilter = (filters: AppointmentFilters) => {
  const { organizationId } = useOrganization();
  const scopes = useCalendarScopes(filters);
  return useMemo<CalendarItemsFilter>(
    () => ({ organizationId, filters, ...scopes }),
    [organizationId, filters, scopes],
  );
};
