import { useValue } from '@legendapp/state/react';
import { useToday } from '#/components/dates/useToday';
import { useChairsList } from '#/records/schedules/chairs/useChairsList';
import { useAssignedDoctorsList } from '#/records/team/useAssignedDoctorsList';
import { plainDateToDate } from '#/utils/plainDates';
import { useSuggestedAppointmentStart } from '../scheduling/context/useSuggestedAppointmentStart';
import { schedulingConfig$ } from '../scheduling/preferences/schedulingConfig';

/** Draws nothing: prefetches the first queries of a new appointment, so that the form opens with its suggestions. */
export function AppointmentFormReader() {
  useAssignedDoctorsList({ excludeDisabled: true });
  useChairsList();
  useSuggestedAppointmentStart({
    enabled: true,
    paused: true,
    anchorDay: plainDateToDate(useToday()),
    considerations: useValue(schedulingConfig$.considerations),
  });
  return null;
}
