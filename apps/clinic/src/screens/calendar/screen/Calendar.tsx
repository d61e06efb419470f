import { View } from 'react-native';
import { Spinner } from '#/components/Spinner';
import { useMeasured } from '#/components/useMeasured';
import { useOrganization } from '#/library/user/organizationContext';
import { useCrowd } from '../crowd/useCrowd';
import { useCalendarFilters } from '../filters/useCalendarFilters';
import { useInitialAppointmentFormValues } from '../filters/useInitialAppointmentFormValues';
import { ClinicCalendar } from './ClinicCalendar';

/** What stands in the address drops by itself what it holds of another clinic; all else begins anew with it. */
export function Calendar() {
  const { organizationId } = useOrganization();
  const narrowing = useCalendarFilters();
  const booking = useInitialAppointmentFormValues();
  const crowd = useCrowd(organizationId);
  const { width, measured } = useMeasured('width');
  return (
    <View className="flex-1" {...measured}>
      {/* Days that come and go while it opens would be drawn for nothing. */}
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
