/*
 * Joins two number fields, for hours and for minutes, in one box that looks like a single input.
 * Each part edits its own form value, while the frame, the focus ring and the look of an error
 * belong to the box around them. The messages for these errors are not drawn here, so whoever uses
 * it must show them.
 */
import { View } from 'react-native';
import { Field } from '#/components/Field';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';
import { NumberInputField } from '#/components/forms/fieldKit/valueFields';
import { inputLook } from '#/components/inputLook';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import type { AppointmentFormValues } from './appointmentValues';

/** How long the appointment takes: hours and minutes in one box. */
export function DurationField({ readOnly }: { readOnly: boolean }) {
  // Pads the minutes with the zero of the locale's own digits: 5 becomes two digits in the same
  // script, never a mix of two.
  const { numberFormatter } = useLocale();
  // An error in either part marks the whole box, since the parts have no frame of their own.
  const { duration_hours, duration_minutes } = useFieldErrors();
  const part = {
    isBare: true,
    isLabelHidden: true,
    isValidatable: false,
    min: 0,
    maxLength: 2,
    inputMode: 'numeric',
    readOnly,
  } as const;
  return (
    <Field label="المدة" isValidatable={false}>
      {() => (
        <View
          className={mergeClasses(
            inputLook({ isInvalid: Boolean(duration_hours || duration_minutes), isDisabled: readOnly }),
            'flex-row items-center px-1',
            'focus-within:border-primary-600 focus-within:outline-2 focus-within:outline-primary-200',
          )}
        >
          <View className="min-w-0 flex-1">
            <NumberInputField<AppointmentFormValues>
              {...part}
              name="duration_hours"
              label="ساعات"
              unit="س"
              testID="appointment-hours"
            />
          </View>
          <View className="h-5 w-px bg-outline-300" />
          <View className="min-w-0 flex-1">
            <NumberInputField<AppointmentFormValues>
              {...part}
              name="duration_minutes"
              label="دقائق"
              unit="د"
              // A single Arabic zero looks like a dot.
              format={(minutes) => numberFormatter.format(minutes).padStart(2, numberFormatter.format(0))}
              testID="appointment-minutes"
            />
          </View>
        </View>
      )}
    </Field>
  );
}
