/*
 * Works out which days the calendar would show at the present width and prefetches their items.
 * The outer component measures the width with an empty view and waits for it and for the crowd;
 * `Reader` then derives the filters, the columns and the day axis from them. The range of that
 * axis and the filter make up the query.
 */
import { endOfDay } from 'date-fns';
import { useMemo } from 'react';
import { View } from 'react-native';
import { useToday } from '#/components/dates/useToday';
import { useMeasured } from '#/components/useMeasured';
import { useLiveQuery, usePrefetchLiveQueries } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildClinicHoursQuery } from '#/records/schedules/workScheduleQueries';
import { plainDateToDate } from '#/utils/plainDates';
import type { Crowd } from './crowd/crowd';
import { useCrowd } from './crowd/useCrowd';
import { defaultFormValues } from './filters/calendarFilters';
import { rememberedSelectionOf } from './filters/calendarMemory';
import { useCalendarItemsFilter } from './filters/useCalendarItemsFilter';
import { createBuildCalendarItemsQuery } from './items/createBuildCalendarItemsQuery';
import { useCalendarColumns } from './screen/useCalendarColumns';
import { useCalendarDayAxis } from './workHours/useCalendarDayAxis';

/** Renders nothing visible: while another tab is shown, it prefetches the days with which the calendar will open. */
export default function CalendarReader() {
  const { organizationId } = useOrganization();
  const crowd = useCrowd(organizationId);
  const { width, measured } = useMeasured('width');
  return (
    <View className="absolute inset-x-0" {...measured}>
      {crowd && width !== undefined && <Reader width={width} crowd={crowd} />}
    </View>
  );
}

/**
 * A component of its own because its hooks need a known width and crowd, and hooks can't be called
 * conditionally.
 */
function Reader({ width, crowd }: { width: number; crowd: Crowd }) {
  const { organizationId } = useOrganization();
  // The remembered selection is spread last, so it wins over the defaults, which fill in the
  // fields it lacks.
  const filters = useMemo(() => ({ ...defaultFormValues, ...rememberedSelectionOf(organizationId) }), [organizationId]);
  const itemsFilter = useCalendarItemsFilter(filters);
  const today = useToday();
  const originDate = useMemo(() => plainDateToDate(today), [today]);
  const { numColumns } = useCalendarColumns({ width, crowd });
  const { axis } = useCalendarDayAxis({ originDate, numColumns, enabled: true, scheduleReady: false });
  const { rangeStart, rangeEnd } = axis;
  usePrefetchLiveQueries(
    useMemo(
      () => [createBuildCalendarItemsQuery(rangeStart, endOfDay(rangeEnd), itemsFilter)],
      [rangeStart, rangeEnd, itemsFilter],
    ),
  );
  // The result is ignored here; the call is made for the loading of the clinic's hours alone.
  useLiveQuery(createBuildClinicHoursQuery(organizationId));
  return null;
}
