import { endOfDay } from 'date-fns';
import { useMemo } from 'react';
import { useToday } from '#/components/dates/useToday';
import { usePrefetchLiveQueries } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildClinicHoursQuery } from '#/records/schedules/workScheduleQueries';
import { plainDateToDate } from '#/utils/plainDates';
import { defaultFormValues } from './filters/calendarFilters';
import { rememberedSelectionOf } from './filters/calendarMemory';
import { useCalendarItemsFilter } from './filters/useCalendarItemsFilter';
import { createBuildCalendarItemsQuery } from './items/createBuildCalendarItemsQuery';
import { useCalendarColumns } from './screen/useCalendarColumns';
import { useCalendarDayAxis } from './workHours/useCalendarDayAxis';

/** Draws nothing: prefetches the days with which the calendar opens, while another tab is shown. */
export default function CalendarReader() {
  const { organizationId } = useOrganization();
  const filters = useMemo(() => ({ ...defaultFormValues, ...rememberedSelectionOf(organizationId) }), [organizationId]);
  const itemsFilter = useCalendarItemsFilter(filters);
  const today = useToday();
  const originDate = useMemo(() => plainDateToDate(today), [today]);
  const { axis } = useCalendarDayAxis({ originDate, enabled: true, scheduleReady: false, ...useCalendarColumns() });
  const { rangeStart, rangeEnd } = axis;
  usePrefetchLiveQueries(
    useMemo(
      () => [createBuildCalendarItemsQuery(rangeStart, endOfDay(rangeEnd), itemsFilter)],
      [rangeStart, rangeEnd, itemsFilter],
    ),
  );
  usePrefetchLiveQueries(useMemo(() => [createBuildClinicHoursQuery(organizationId)], [organizationId]));
  return null;
}
