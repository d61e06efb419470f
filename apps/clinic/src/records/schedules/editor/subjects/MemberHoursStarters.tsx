/*
 * Offers buttons that fill, begin or empty one member's week, replacing the whole `days` value in
 * the form at once. Whether there are hours is read from `subjects`, while `hasBegun` comes from
 * the parent, since an empty week that was begun looks the same in the data as one that wasn't.
 */
import Copy from 'lucide-react-native/icons/copy';
import Trash from 'lucide-react-native/icons/trash-2';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import {
  closedWeek,
  type DaySchedule,
  hasAnyHours,
  newSegmentId,
  type ScheduleSubject,
  subjectPrefix,
} from '#/records/schedules/week/scheduleWeek';

/**
 * Copies both the days and their segments and gives each segment a new id, so the member's
 * segments share neither objects nor ids with the clinic's.
 */
const copyOf = (days: readonly DaySchedule[]): DaySchedule[] =>
  days.map((day) => ({ ...day, segments: day.segments.map((segment) => ({ ...segment, id: newSegmentId() })) }));

type Props = {
  subjects: readonly ScheduleSubject[];
  subjectIndex: number;
  /** Whether the week is shown, even if it is empty. */
  hasBegun: boolean;
  onBeginEmpty: () => void;
  onCleared: () => void;
};

/** Starts a member's own week with the clinic's hours or with none, and clears it again. */
export function MemberHoursStarters({ subjects, subjectIndex, hasBegun, onBeginEmpty, onCleared }: Props) {
  const form = useForm();
  // The clinic is the subject whose `memberId` is null. Without one, pressing the copy button does
  // nothing.
  const clinic = subjects.find(({ memberId }) => memberId === null);
  // While there are hours, copying is disabled, so it can't overwrite them; they have to be
  // cleared first.
  const hasHours = hasAnyHours(subjects[subjectIndex]);
  const setDays = (days: DaySchedule[]) => form.change(`${subjectPrefix(subjectIndex)}.days`, days);
  const look = {
    size: 'sm',
    variant: hasBegun ? 'link' : 'outline',
    className: hasBegun ? 'px-0' : undefined,
  } as const;
  return (
    <View className="flex-row flex-wrap gap-x-4 gap-y-2 px-4 py-1">
      <Button
        {...look}
        isDisabled={hasHours}
        onPress={() => clinic && setDays(copyOf(clinic.days))}
        testID="member-hours-copy-clinic"
      >
        <ButtonIcon as={Copy} />
        <ButtonText>البدء من دوام العيادة</ButtonText>
      </Button>
      {hasHours ? (
        <Button
          {...look}
          action="negative"
          onPress={() => {
            // The form is changed first, so the week is already empty when the parent hears of it.
            setDays(closedWeek());
            onCleared();
          }}
          testID="member-hours-clear"
        >
          <ButtonIcon as={Trash} />
          <ButtonText>تفريغ كل الجدول</ButtonText>
        </Button>
      ) : (
        !hasBegun && (
          <Button {...look} action="secondary" onPress={onBeginEmpty} testID="member-hours-clear">
            <ButtonText>البدء بجدول فارغ</ButtonText>
          </Button>
        )
      )}
    </View>
  );
}
