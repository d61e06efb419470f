/*
 * Renders a found task with its title, time, assignee and notes, the last two only if the model
 * gives a text for them. Completion changes three things together: the frame is dimmed, the title
 * is struck through and a badge is added beside it.
 */
import Check from 'lucide-react-native/icons/check';
import SquareCheck from 'lucide-react-native/icons/square-check';
import { Badge } from '#/components/Badge';
import { Icon } from '#/components/Icon';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { TASK_BLOCK_COLOR } from '#/records/appointments/block/calendarItem';
import { type ResultProps, ResultShell, resultTestID } from './ResultShell';
import { MemberLine, NotesLine, TitleLine, WhenLine } from './resultLines';
import { COMPLETED_TASK_LABEL, taskSearchRowModel } from './searchRowModels';
import { useWhenTexts } from './useWhenTexts';

export function TaskResult({ row, searchTerm, onPress }: ResultProps) {
  const when = useWhenTexts(row);
  // `isCompleted` becomes the frame's `muted` through `&&`, which gives `'completed'` or `false`.
  // The frame also writes that word into its data set, so it must stay one of the names that
  // `muted` allows.
  const { title, isCompleted, assigneeName, notes, accessibilityLabel } = taskSearchRowModel(row, when);
  // The color is the same constant for all tasks, and both the rail and the icon are derived from
  // it.
  const colors = useGetAccessibleColors()(TASK_BLOCK_COLOR);
  const testID = resultTestID(row);
  return (
    <ResultShell
      row={row}
      onPress={onPress}
      label={accessibilityLabel}
      railColor={colors.border}
      muted={isCompleted && 'completed'}
    >
      <TitleLine
        leading={<Icon as={SquareCheck} color={colors.icon} width={16} height={16} />}
        text={title}
        searchTerm={searchTerm}
        isStruck={isCompleted}
        testID={testID}
      >
        {isCompleted && (
          <Badge tone="success" icon={Check} size="xs" testID={`${testID}-completed`}>
            {COMPLETED_TASK_LABEL}
          </Badge>
        )}
      </TitleLine>
      <WhenLine {...when} testID={testID} />
      {assigneeName && (
        <MemberLine userId={row.member_user_id} text={assigneeName} searchTerm={searchTerm} testID={testID} />
      )}
      {notes && <NotesLine text={notes} searchTerm={searchTerm} testID={testID} />}
    </ResultShell>
  );
}
