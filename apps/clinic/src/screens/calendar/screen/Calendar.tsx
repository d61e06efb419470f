import { View } from 'react-native';
import { Spinner } from '#/components/Spinner';
import { useMeasured } from '#/components/useMeasured';
import { useOrganization } from '#/library/user/organizationContext';
import { useCrowd } from '../crowd/useCrowd';
import { useCalendarFilters } from '../filters/useCalendarFilters';
import { useInitialAppointmentFormValues } from '../filters/useInitialAppointmentFormValues';
import { ClinicCalendar } from './ClinicCalendar';

/**
 * The calendar of the open clinic. `ClinicCalendar` is mounted anew for another clinic; the hooks here keep the address
 * and drop from it what belongs to the former one.
 */
export function Calendar() {
  const { organizationId } = useOrganization();
  const narrowing = useCalendarFilters();
  const booking = useInitialAppointmentFormValues();
  const crowd = useCrowd(organizationId);
  const { width, measured } = useMeasured('width');
  return (
    <View className="flex-1" {...measured}>
      {/* Wait until the number of days is known: otherwise days would be rendered and dropped again. */}
      {crowd && width !== undefined ? (
        <ClinicCalendar key={organizationId} narrowing={narrowing} booking={booking} crowd={crowd} width={width} />
      ) : (
        <View className="flex-1 items-center justify-center">
          <Spinner />
        </View>
      )}
    </View>
  );
}
