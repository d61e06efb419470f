import Plus from 'lucide-react-native/icons/plus';
import Trash from 'lucide-react-native/icons/trash-2';
import { useRef } from 'react';
import { useFieldArray } from 'react-final-form-arrays';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '../../../../components/Button';
import { PlainTimeField } from '../../../../components/forms/fieldKit/dateFields';
import { useFieldErrors } from '../../../../components/forms/fieldKit/useFieldErrors';
import { useIsSubmitting } from '../../../../components/forms/fieldKit/useIsSubmitting';
import { Text } from '../../../../components/Text';
import { nextSegmentDefault } from '../../week/daySegments';
import type { ScheduleSegment } from '../../week/scheduleWeek';
import { dayPath } from './dayPath';

const TIMES = [
  { key: 'start', label: 'من' },
  { key: 'end', label: 'إلى' },
] as const;

type Props = {
  subjectIndex: number;
  dayIndex: number;
  canEdit: boolean;
  /** Called before the only period goes, and the button that was pressed with it. */
  onEmpty: () => void;
};

/** The periods of a day. */
export function DaySegments({ subjectIndex, dayIndex, canEdit, onEmpty }: Props) {
  const { fields } = useFieldArray(`${dayPath(subjectIndex, dayIndex)}.segments`);
  const errors = useFieldErrors();
  const isDisabled = useIsSubmitting();
  const deleteButtons = useRef<(View | null)[]>([]);
  const segments: ScheduleSegment[] = fields.value ?? [];
  const remove = (index: number) => {
    const next = deleteButtons.current[index + 1] ?? deleteButtons.current[index - 1];
    if (next) next.focus();
    else onEmpty();
    fields.remove(index);
  };
  return (
    <View className="gap-2">
      <View aria-hidden className="-mb-1 flex-row gap-2">
        {TIMES.map(({ key, label }) => (
          <Text key={key} className="flex-1 font-medium text-sm text-typography-800">
            {label}
          </Text>
        ))}
        {canEdit && <View className="w-18" />}
      </View>
      {fields.map((name, index) => (
        <View key={segments[index]?.id} className="flex-row gap-2">
          {TIMES.map(({ key, label }) => (
            <View key={key} className="min-w-0 flex-1">
              <PlainTimeField
                name={`${name}.${key}`}
                label={label}
                isLabelHidden
                isNarrow
                isValidatable={`${name}.${key}` in errors}
                readOnly={!canEdit}
              />
            </View>
          ))}
          {canEdit && (
            <Button
              ref={(button) => {
                deleteButtons.current[index] = button;
              }}
              variant="link"
              action="negative"
              aria-label="حذف فترة الدوام"
              isDisabled={isDisabled}
              onPress={() => remove(index)}
              className="w-18 px-0"
            >
              <ButtonIcon as={Trash} />
              <ButtonText>حذف</ButtonText>
            </Button>
          )}
        </View>
      ))}
      {canEdit && (
        <Button
          variant="link"
          className="self-start px-0"
          isDisabled={isDisabled}
          onPress={() => fields.push(nextSegmentDefault(segments))}
        >
          <ButtonIcon as={Plus} />
          <ButtonText>إضافة فترة دوام</ButtonText>
        </Button>
      )}
    </View>
  );
}
