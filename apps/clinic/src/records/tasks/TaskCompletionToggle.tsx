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
  /** The membership of whoever is to do it. */
  assignedMemberId: string | null;
  completedAt: string | null;
  color: string;
  size?: number;
};

/** Ticks a task off, in its block. */
export function TaskCompletionToggle({ assignedMemberId, ...task }: Props) {
  const { canEdit } = useTaskWriteGates(assignedMemberId);
  return canEdit ? <Toggle {...task} /> : <Box {...task} isTicked={Boolean(task.completedAt)} />;
}

type BoxProps = Pick<Props, 'color' | 'size'> & { isTicked: boolean };

const Box = ({ isTicked, color, size = 12 }: BoxProps) => (
  <Icon as={isTicked ? SquareCheck : Square} color={color} width={size} height={size} />
);

function Toggle({ taskId, name, completedAt, ...look }: Omit<Props, 'assignedMemberId'>) {
  const { setCompleted } = useTaskActions(taskId);
  const { isCompleted, toggle } = useTaskTick(completedAt, setCompleted);
  const [isHovered, setIsHovered] = useState(false);
  return (
    <Pressable
      role="checkbox"
      aria-checked={isCompleted}
      aria-label={name}
      testID={`task-toggle-${taskId}`}
      hitSlop={10}
      className="-m-[5px] p-[5px]"
      onHoverIn={() => setIsHovered(true)}
      onHoverOut={() => setIsHovered(false)}
      onPress={() => {
        // Else it would show at once what another press does.
        setIsHovered(false);
        void toggle();
      }}
      // A finger that rests here wants to hold the block, and ticks nothing off.
      onLongPress={() => {}}
    >
      {/* A press that begins on an icon is lost when hovering exchanges it. */}
      <View className="pointer-events-none">
        <Box {...look} isTicked={isCompleted !== isHovered} />
      </View>
    </Pressable>
  );
}
