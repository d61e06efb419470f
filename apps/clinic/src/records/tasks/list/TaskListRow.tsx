/*
 * Draws one task as a row of the list, in one of two layouts: from the `xl` width on, due date,
 * reminder count and assignee have columns of their own; below it, date and count move under the
 * description. Ticking goes through `useTaskTick` to `onToggleComplete`, while pressing the text
 * or the pencil calls `onEdit`. The small components `DueDate`, `ReminderCount` and `Assignee`
 * each take what they need from the task, and the first two draw nothing where there is nothing to
 * tell.
 */
import Bell from 'lucide-react-native/icons/bell';
import Calendar from 'lucide-react-native/icons/calendar';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import Pencil from 'lucide-react-native/icons/pencil';
import UserRound from 'lucide-react-native/icons/user-round';
import { memo } from 'react';
import { Pressable, View } from 'react-native';
import { CheckboxBox } from '#/components/Checkbox';
import { Icon, type IconComponent } from '#/components/Icon';
import { IconButton } from '#/components/IconButton';
import { RowNameContext } from '#/components/rowName';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useIsAtLeast } from '#/components/viewport';
import { FTS_HIGHLIGHT_START } from '#/library/data/search/searchTables';
import { useInSight } from '#/library/lists/paging/rowsInSight';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { DoctorFace } from '#/records/team/DoctorFace';
import { getFullName } from '#/utils/getFullName';
import { mergeClasses } from '#/utils/mergeClasses';
import { noonOf } from '#/utils/plainDates';
import type { TaskFormRow } from '../taskMetaToRow';
import { useTaskTick } from '../useTaskTick';
import { TaskRowBody } from './TaskRowBody';
import { wholeDayOf } from './taskDue';
import { UNASSIGNED_LABEL } from './taskLabels';
import { useIsTaskLate } from './useIsTaskLate';

type Props = {
  task: TaskFormRow;
  /** The row's place in the list, from 0. */
  index: number;
  /**
   * May have spaces around it; the row trims it before passing it on.
   */
  searchTerm: string;
  /** The searched columns with the matches in them marked. */
  highlights?: Readonly<Record<string, string>>;
  /**
   * Also decides whether pressing the description opens the task.
   */
  showEditButton: boolean;
  /**
   * Gets the task and its index as arguments, so that a list can pass the same function to all
   * rows and `memo` can skip those whose props haven't changed.
   */
  onEdit: (task: TaskFormRow, index: number) => void;
  /**
   * If false, the checkbox stays visible, but faded and disabled.
   */
  canToggleComplete: boolean;
  /** Returns whether the change was stored. */
  onToggleComplete: (taskId: string, isCompleted: boolean) => Promise<boolean>;
};

/** Drops texts without a match: the search also returns those. */
const marked = (text: string | undefined) => (text?.includes(FTS_HIGHLIGHT_START) ? text : undefined);

/** A task in the list: its checkbox, description, due date and assignee. */
export const TaskListRow = memo(
  ({ task, index, searchTerm, highlights, showEditButton, onEdit, canToggleComplete, onToggleComplete }: Props) => {
    useInSight(task.id);
    const hasColumns = useIsAtLeast('xl');
    // The checkbox and the struck-through description both use this `isCompleted`, not
    // `task.completed_at`, so they can't disagree.
    const { isCompleted, toggle } = useTaskTick(task.completed_at, (next) => onToggleComplete(task.id, next));
    const edit = () => onEdit(task, index);
    // Used as text, as the checkbox's label and as the name of the row for the edit button, so
    // null becomes an empty string once, here.
    const description = task.description ?? '';
    return (
      <View
        testID={`task-row-${task.id}`}
        className={mergeClasses(
          'min-h-14 flex-row gap-3 px-edge py-2',
          hasColumns ? 'items-center' : 'items-start',
          index % 2 === 1 && 'bg-background-50',
        )}
      >
        <Pressable
          role="checkbox"
          aria-checked={isCompleted}
          aria-label={description}
          disabled={!canToggleComplete}
          hitSlop={12}
          onPress={toggle}
          testID={`task-check-${task.id}`}
          className={mergeClasses('rounded-xs', !hasColumns && 'mt-0.5', !canToggleComplete && 'opacity-40')}
        >
          <CheckboxBox isChecked={isCompleted} />
        </Pressable>
        <View className={mergeClasses('min-w-0', hasColumns ? 'flex-[2.5]' : 'flex-1')}>
          {/* Only for touch and mouse. Keyboards and screen readers have the edit button. */}
          <Pressable accessible={false} focusable={false} tabIndex={-1} disabled={!showEditButton} onPress={edit}>
            <TaskRowBody
              taskId={task.id}
              description={description}
              notes={task.notes ?? ''}
              highlightedDescription={marked(highlights?.description)}
              highlightedNotes={marked(highlights?.notes)}
              trimmedSearch={searchTerm.trim()}
              isCompleted={isCompleted}
            />
          </Pressable>
          {!hasColumns && (
            <View className="flex-row flex-wrap gap-x-4">
              <DueDate task={task} />
              <ReminderCount count={task.reminder_count} />
            </View>
          )}
        </View>
        <Assignee task={task} isNamed={hasColumns} />
        {hasColumns && (
          <>
            <View className="min-w-0 flex-1">
              <DueDate task={task} />
            </View>
            <View className="w-10">
              <ReminderCount count={task.reminder_count} />
            </View>
          </>
        )}
        {showEditButton ? (
          <RowNameContext value={description}>
            <IconButton
              icon={Pencil}
              look="row"
              label="تعديل"
              onPress={edit}
              testID={`task-edit-${task.id}`}
              className="rtl:-scale-x-100"
            />
          </RowNameContext>
        ) : (
          // Keeps the columns aligned with rows that have the button: some members edit only their own tasks.
          <View className="size-8" />
        )}
      </View>
    );
  },
);

type FactProps = { icon: IconComponent; text: string; tone?: string };

/** A detail with its icon: in small letters below the description, in larger ones in a column of its own. */
function Fact({ icon, text, tone = 'text-typography-500' }: FactProps) {
  // The same width at which the row switches to columns.
  const size = useIsAtLeast('xl') ? 'text-sm' : 'text-xs';
  return (
    <View className="flex-row items-center gap-1">
      <Icon as={icon} className={mergeClasses('size-3.5', tone)} />
      <Text className={`${size} ${tone}`}>{text}</Text>
    </View>
  );
}

function DueDate({ task }: { task: TaskFormRow }) {
  const isLate = useIsTaskLate(task);
  const shortDate = useShortDate();
  const { due_at: moment } = task;
  // Has to stay below the hooks, which React needs to run in the same order at each render.
  if (!moment) return null;
  const day = wholeDayOf(task);
  // A whole day is shown by its date alone. Its `due_at` is midnight in the zone where it was
  // chosen: 21:00 UTC for a day chosen in Damascus, which in winter would read as 22:00 of the day
  // before in Berlin.
  const text = day ? shortDate(noonOf(day)) : shortDate(moment, { withTime: true });
  // Lateness changes the icon as well as the colour, so it doesn't depend on seeing red.
  return isLate ? <Fact icon={CircleAlert} text={text} tone="text-error-600" /> : <Fact icon={Calendar} text={text} />;
}

function ReminderCount({ count }: { count: number | null }) {
  const { numberFormatter } = useLocale();
  // Both 0 and null draw nothing. With `count && …` instead, a 0 would itself be rendered, and
  // React Native throws on text outside a `Text`.
  return count ? <Fact icon={Bell} text={numberFormatter.format(count)} /> : null;
}

function Assignee({ task, isNamed }: { task: TaskFormRow; isNamed: boolean }) {
  // Goes by the member, not the name: an assignee whose name isn't known still counts as one.
  const isNobodys = !task.assigned_organization_member_id;
  const name = getFullName({ first_name: task.assignee_first_name, last_name: task.assignee_last_name });
  // Without `isNamed` the name is hidden from sight but kept for screen readers, as the face alone
  // remains visible.
  return (
    <View className={mergeClasses('flex-row items-center gap-2', isNamed && 'min-w-0 flex-1')}>
      {isNobodys ? (
        <View className="size-8 items-center justify-center rounded-full border border-outline-400 border-dashed">
          <Icon as={UserRound} className="size-4 text-typography-500" />
        </View>
      ) : (
        <DoctorFace userId={task.assignee_user_id} name={name} className="size-8" />
      )}
      <SensitiveText numberOfLines={1} className={isNamed ? 'min-w-0 shrink text-sm text-typography-700' : 'sr-only'}>
        {isNobodys ? UNASSIGNED_LABEL : name}
      </SensitiveText>
    </View>
  );
}
