import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { FormError } from '#/components/forms/fieldKit/FormLayer';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { ScheduleSubject, SchedulesFormValues } from '../week/scheduleWeek';
import { dirtySubjectIndexes } from '../week/subjectIndexes';

/** Saves everybody's hours together, and says how many of them were changed. */
export function FormFooter({ storedValues }: { storedValues: SchedulesFormValues }) {
  const { numberFormatter } = useLocale();
  const subjects = useFormValue<ScheduleSubject[]>('subjects') ?? [];
  const { length } = dirtySubjectIndexes(storedValues, { subjects });
  return (
    <View className="w-full gap-2">
      <FormError />
      {/* Never disabled: an error may be out of sight, and a press leads there. */}
      <Button className="min-w-28 self-end" testID="schedule-save" {...useSubmitProps()} isDisabled={false}>
        <ButtonText>{length > 1 ? `حفظ الكل (${numberFormatter.format(length)})` : 'حفظ'}</ButtonText>
      </Button>
    </View>
  );
}
