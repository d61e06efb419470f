import { View } from 'react-native';
import { PlainDateField, PlainTimeField } from '../../../components/forms/fieldKit/dateFields';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { noonOf, type PlainDate, Temporal } from '../../../utils/plainDates';
import type { AppointmentFormValues } from './appointmentValues';
import { DurationField } from './DurationField';
import { FieldErrors } from './FieldErrors';

/** Within these nobody wonders which year is meant. */
const DAYS_OF_THE_SAME_YEAR = 180;

/** When the appointment is, in one row. */
export function StartAndDuration({ readOnly }: { readOnly: boolean }) {
  const { chipDateFormatterOf } = useLocale();
  const formatDate = (date: PlainDate) => {
    const withYear = Math.abs(Temporal.Now.plainDateISO().until(date).days) > DAYS_OF_THE_SAME_YEAR;
    return chipDateFormatterOf({ withYear }).format(noonOf(date)).replaceAll('،', '');
  };
  const field = { placeholder: 'اختر', isNarrow: true, isValidatable: false, readOnly };
  return (
    <View>
      <View className="flex-row gap-2">
        <View className="min-w-0 flex-7">
          <PlainDateField<AppointmentFormValues>
            {...field}
            name="starts_at_date"
            label="التاريخ"
            formatValue={formatDate}
            isAhead
            testID="appointment-date"
          />
        </View>
        <View className="min-w-0 flex-4">
          <PlainTimeField<AppointmentFormValues>
            {...field}
            name="starts_at_time"
            label="الوقت"
            testID="appointment-time"
          />
        </View>
        <View className="min-w-0 flex-5">
          <DurationField readOnly={readOnly} />
        </View>
      </View>
      <FieldErrors of={['starts_at_date', 'starts_at_time', 'duration_hours', 'duration_minutes']} />
    </View>
  );
}
