/*
 * Lays out the date, the time and the duration of an appointment in one row, with their errors
 * gathered below it. The fields share the width in the ratio 25 to 19 to 20, so the date gets the
 * most. Their messages are listed by field name under the row, where they have its full width.
 */
import type { Ref } from 'react';
import { type TextInput, View } from 'react-native';
import { PlainDateField, PlainTimeField } from '#/components/forms/fieldKit/dateFields';
import { ClinicTimeNote } from '../ClinicTimeNote';
import type { AppointmentFormValues } from './appointmentValues';
import { DurationField } from './DurationField';
import { FieldErrors } from './FieldErrors';
import { DATE_REQUIRED_ERROR, TIME_REQUIRED_ERROR } from './validateAppointment';

/**
 * The `ref` belongs to the date, the first field of the row.
 */
type Props = { ref?: Ref<TextInput>; readOnly: boolean };

/** When the appointment is, in one row. */
export function StartAndDuration({ ref, readOnly }: Props) {
  // What the date and the time have in common. A field added to the row must also be named in the
  // list for `FieldErrors`, or its message would not be shown there.
  const field = { placeholder: 'اختيار', isNarrow: true, isValidatable: false, readOnly };
  return (
    <View>
      <View className="flex-row gap-2">
        <View className="min-w-0 flex-25">
          <PlainDateField<AppointmentFormValues>
            {...field}
            ref={ref}
            name="starts_at_date"
            label="التاريخ"
            tense="future"
            requiredError={DATE_REQUIRED_ERROR}
            testID="appointment-date"
          />
        </View>
        <View className="min-w-0 flex-19">
          <PlainTimeField<AppointmentFormValues>
            {...field}
            name="starts_at_time"
            label="الوقت"
            requiredError={TIME_REQUIRED_ERROR}
            testID="appointment-time"
          />
        </View>
        <View className="min-w-0 flex-20">
          <DurationField readOnly={readOnly} />
        </View>
      </View>
      <ClinicTimeNote className="mt-1" />
      <FieldErrors of={['starts_at_date', 'starts_at_time', 'duration_hours', 'duration_minutes']} />
    </View>
  );
}
