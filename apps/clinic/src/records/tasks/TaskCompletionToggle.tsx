import Square from 'lucide-react-native/icons/square';
import SquareCheck from 'lucide-react-native/icons/square-check';
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { useTaskWriteGates } from './tasksPermissions';
import { useTaskActions } from './useTaskActions';
import { useTaskTick } from './useTaskTick';

export const completionLabel = (isCompleted: boolean) => (isCompleted ? 'تحديد كغير مكتملة' : 'تحديد كمكتملة');

type Props = {
  taskId: string;
  /** What there is to do. */
  name: string;
  /** The membership of the assignee. */
  assignedMemberId: string | null;
  completedAt: string | null;
  color: string;
  size?: number;
  tabIndex?: 0 | -1;
};

/** The checkbox of a task in its block; only an icon for members who may not edit the task. */
export function TaskCompletionToggle({ assignedMemberId, tabIndex, ...task }: Props) {
  const { canEdit } = useTaskWriteGates(assignedMemberId);
  return canEdit ? <Toggle tabIndex={tabIndex} {...task} /> : <Box {...task} isTicked={Boolean(task.completedAt)} />;
}

type BoxProps = Pick<Props, 'color' | 'size'> & { isTicked: boolean };

const Box = ({ isTicked, color, size = 12 }: BoxProps) => (
  <Icon as={isTicked ? SquareCheck : Square} color={color} width={size} height={size} />
);

function Toggle({ taskId, name, completedAt, tabIndex, ...look }: Omit<Props, 'assignedMemberId'>) {
  const { setCompleted } = useTaskActions(taskId);
  const { isCompleted, toggle } = useTaskTick(completedAt, setCompleted);
  const [isHovered, setIsHovered] = useState(false);
  return (
    <Pressable
      role="checkbox"
      tabIndex={tabIndex}
      aria-checked={isCompleted}
      aria-label={name}
      testID={`task-toggle-${taskId}`}
      hitSlop={10}
      className="-m-[5px] p-[5px]"
      onHoverIn={() => setIsHovered(true)}
      onHoverOut={() => setIsHovered(false)}
      onPress={() => {
        // Hovering previews what a press does. Right after one, the box must show the new state instead.
        setIsHovered(false);
        void toggle();
      }}
      // A long press is meant for the block, and must not tick the task off.
      onLongPress={() => {}}
    >
      {/* A press on the icon itself would be lost when hovering replaces the icon. */}
      <View className="pointer-events-none">
        <Box {...look} isTicked={isCompleted !== isHovered} />
      </View>
    </Pressable>
  );
}
