/*
 * Shows the date and time pickers in three settings: standing alone with local state, bound to
 * fields of a form, and as a bare dial with two rings. The standalone pickers hold structured
 * values or null, while the form keeps its own values, so a change on one side does not reach the
 * other. Submitting the form only raises a toast.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { CircularPicker } from '#/components/dates/CircularPicker';
import { DatePicker, TimePicker } from '#/components/dates/calendarPickers';
import type { CalendarDate, CalendarDateTime, ClockTime } from '#/components/dates/calendarValues';
import { Field } from '#/components/Field';
import { DateOnlyPickerField, DatePickerField, TimePickerField } from '#/components/forms/fieldKit/calendarFields';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { Footer } from '#/components/forms/fieldKit/FormLayer';
import { required } from '#/components/forms/validators';
import { showToast } from '#/components/toast';
import { useLocale } from '#/library/locale/LocaleProvider';
import { Sample } from './Sample';

/**
 * start and day are optional because the form opens without them; time is required and gets its
 * value from initialValues. The two dates are strings here, unlike the structured values the
 * standalone pickers use.
 */
type SampleValues = { start?: string; day?: string; time: ClockTime };

export function CalendarValuesSection() {
  const { numberFormatter } = useLocale();
  const [start, setStart] = useState<CalendarDateTime | null>({ year: 2026, month: 12, day: 22, hour: 15, minute: 30 });
  const [day, setDay] = useState<CalendarDate | null>({ year: 2026, month: 12, day: 22 });
  const [time, setTime] = useState<ClockTime | null>({ hour: 9, minute: 45 });
  const [position, setPosition] = useState(10);
  // In the form, start can be cleared but is also validated as required, while day may stay empty.
  // The dial's inner ring adds 12 to its position, so position 3 reads 15. numberFormatter.format
  // is passed without its object, which works only as long as it does not depend on its receiver,
  // as with the bound format of Intl.NumberFormat.
  return (
    <View className="flex-row flex-wrap gap-6">
      <View className="min-w-72 flex-1">
        <Field label="الموعد">
          {() => (
            <DatePicker label="الموعد" value={start} onChange={setStart} isClearable testID="calendar-date-time" />
          )}
        </Field>
        <Field label="اليوم">
          {() => <DatePicker label="اليوم" mode="date" value={day} onChange={setDay} testID="calendar-date" />}
        </Field>
        <Field label="الوقت">
          {() => <TimePicker label="الوقت" value={time} onChange={setTime} testID="calendar-time" />}
        </Field>
      </View>
      <View className="min-w-72 flex-1">
        <EnhancedForm
          initialValues={{ time: { hour: 9, minute: 45 } }}
          onSubmit={() => showToast({ id: 'calendar-form', text: 'حُفظ النموذج' })}
        >
          <DatePickerField<SampleValues> name="start" label="بداية المعالجة" isClearable validate={required} />
          <DateOnlyPickerField<SampleValues> name="day" label="تاريخ الدفعة" isClearable />
          <TimePickerField<SampleValues> name="time" label="وقت التذكير" />
          <View className="flex-row">
            <Footer />
          </View>
        </EnhancedForm>
      </View>
      <Sample title="قرص بحلقتين">
        <CircularPicker
          label="القرص"
          value={position}
          onChange={setPosition}
          segments={12}
          innerSegments={12}
          tickInterval={3}
          containerWidth={300}
          containerHeight={300}
          formatLabel={numberFormatter.format}
          formatInnerLabel={(at) => numberFormatter.format(at + 12)}
        />
      </Sample>
    </View>
  );
}
