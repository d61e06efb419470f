import { endOfDay } from 'date-fns';
import type { DayAxis } from '#/components/calendar/dayAxis';
import { createBuildAppointmentsQuery } from '#/records/appointments/createBuildAppointmentsQuery';
import type { AppointmentFilters } from '../filters/calendarFilters';

/** The appointments of the shown days that pass the filters. */
export const createBuildExportedQuery = (
  { rangeStart, rangeEnd }: Pick<DayAxis, 'rangeStart' | 'rangeEnd'>,
  filters: AppointmentFilters,
  organizationId: string,
) => {
  // A millisecond later, since the query includes touching appointments: one that ended at midnight is of the day
  // before, and in the file of that.
  const start = new Date(rangeStart.getTime() + 1);
  return createBuildAppointmentsQuery(start, endOfDay(rangeEnd), filters, organizationId);
};
