import { useOrganization } from '#/library/user/organizationContext';
import { useCalendarFilters } from '../filters/useCalendarFilters';
import { useInitialAppointmentFormValues } from '../filters/useInitialAppointmentFormValues';
import { ClinicCalendar } from './ClinicCalendar';

/** What stands in the address drops by itself what it holds of another clinic; all else begins anew with it. */
export function Calendar() {
  const { organizationId } = useOrganization();
  return (
    <ClinicCalendar key={organizationId} narrowing={useCalendarFilters()} booking={useInitialAppointmentFormValues()} />
  );
}
