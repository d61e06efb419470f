/*
 * Lists the periods of a day as rows of two time fields, with buttons to add and delete periods
 * while `canEdit` is set. The periods live in the form's field array, and each field edits its own
 * path in it, so typed times reach the form directly. Ends are converted between the stored time
 * and the one on the clock. As soon as a period runs over midnight, a hint explains how to split
 * it between two days.
 */
import Moon from 'lucide-react-native/icons/moon';
import Plus from 'lucide-react-native/icons/plus';
import Trash from 'lucide-react-native/icons/trash-2';
import { useRef } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { PlainTimeField, type TimeFieldProps } from '#/components/forms/fieldKit/dateFields';
import type { FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';
import { useIsSubmitting } from '#/components/forms/fieldKit/useIsSubmitting';
import { useKeptFieldArray } from '#/components/forms/fieldKit/useKeptField';
import { NoticeBox } from '#/components/NoticeBox';
import { Text } from '#/components/Text';
import { useDebouncedValue } from '#/library/lists/paging/useDebouncedValue';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatTimeOfDayCached } from '#/library/locale/timeOfDayTexts';
import {
  clockAtEnd,
  endAtClock,
  isOverMidnight,
  minuteOf,
  nextSegmentDefault,
} from '#/records/schedules/week/daySegments';
import {
  DAY_LABELS,
  DAY_ORDER,
  isTime,
  type ScheduleSegment,
  type WholeSegment,
} from '#/records/schedules/week/scheduleWeek';
import type { PlainTime } from '#/utils/plainDates';
import { dayPath } from './dayPath';
import { PRESS_MS } from './pressTime';

/**
 * Drives both the column headings and the fields of each row. What is listed here besides the key
 * is spread into the time field, so conversion applies to ends alone.
 */
const TIMES = [
  { key: 'start', label: 'من' },
  {
    key: 'end',
    label: 'إلى',
    // A day's end is stored as 23:59 but shown as midnight. Typing midnight into the field
    // therefore stores 23:59 again, and an empty field stays null in both directions.
    format: (end: PlainTime | null | undefined) => (end ? clockAtEnd(end) : null),
    parse: (clock: PlainTime | null) => clock && endAtClock(clock),
  },
] as const;

/** A time field that takes room for an error message only while it has one. */
function PeriodTimeField(props: TimeFieldProps<FormValues, PlainTime>) {
  // The room for the message appears and vanishes with a delay of `PRESS_MS`. Without it, leaving
  // a field by pressing a button could shift that button before the press ends.
  const hasError = useDebouncedValue(props.name in useFieldErrors(), PRESS_MS);
  return <PlainTimeField<FormValues> {...props} isLabelHidden isNarrow isValidatable={hasError} />;
}

/** Says how hours beyond midnight are entered. */
function NightHint({ dayIndex, period }: { dayIndex: number; period: WholeSegment }) {
  const { clockFormatter } = useLocale();
  const midnight = formatTimeOfDayCached(clockFormatter, 0);
  const end = formatTimeOfDayCached(clockFormatter, minuteOf(period.end));
  // The remainder wraps the week: after Friday, index 6, comes (6 + 1) % 7 = 0, which is Saturday.
  // The fallback is there for the type, as the index stays within the list.
  const nextDay = DAY_LABELS[DAY_ORDER[(dayIndex + 1) % DAY_ORDER.length] ?? 'saturday'];
  return (
    <NoticeBox isOutlined tone="info" icon={Moon} testID="schedule-night-hint">
      {`لدوام يستمر بعد منتصف الليل: اجعل النهاية هنا ${midnight}، ثم أضف إلى يوم ${nextDay} فترة من ${midnight} إلى ${end}.`}
    </NoticeBox>
  );
}

type Props = {
  subjectIndex: number;
  dayIndex: number;
  canEdit: boolean;
  /** Called before the only period is removed, and with it the pressed button, which has the focus. */
  onEmpty: () => void;
};

/** Edits the periods of a day. */
export function DaySegments({ subjectIndex, dayIndex, canEdit, onEmpty }: Props) {
  const name = `${dayPath(subjectIndex, dayIndex)}.segments`;
  const { fields } = useKeptFieldArray<FormValues>(name);
  const segments: ScheduleSegment[] = fields.value ?? [];
  // With several such periods, the hint is about the first.
  const night = segments.find(isOverMidnight);
  const isDisabled = useIsSubmitting();
  const deleteButtons = useRef<(View | null)[]>([]);
  // The focus moves before the row is removed, since the pressed button goes with it. It goes to
  // the next row's button, or else to the previous one's: deleting index 1 of two rows focuses
  // index 0. A single row has neither, so `onEmpty` has to find a place.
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
        {canEdit && <View className="w-20" />}
      </View>
      {segments.map(({ id, start }, index) => (
        <View key={id} className="flex-row items-start gap-2">
          {TIMES.map(({ key, ...field }) => (
            <View key={key} className="min-w-0 flex-1">
              <PeriodTimeField
                {...field}
                name={`${name}[${index}].${key}`}
                start={key === 'end' && isTime(start) ? start : null}
                readOnly={!canEdit}
              />
            </View>
          ))}
          {canEdit && (
            <Button
              ref={(button) => {
                // React passes null when the button goes away, so the slot of a vanished row is
                // skipped when `remove` looks for a neighbour.
                deleteButtons.current[index] = button;
              }}
              variant="link"
              action="negative"
              aria-label="حذف فترة الدوام"
              isDisabled={isDisabled}
              onPress={() => remove(index)}
              className="w-20 px-0"
            >
              <ButtonIcon as={Trash} />
              <ButtonText>حذف</ButtonText>
            </Button>
          )}
        </View>
      ))}
      {canEdit && night && <NightHint dayIndex={dayIndex} period={night} />}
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
