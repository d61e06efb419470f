/*
 * Wraps the trigger of a task in a context menu whose items change its completion or ask to delete
 * it. The wrapper checks the member's permissions first and renders the bare trigger if neither
 * action is allowed. The items check them again, because each one needs its own permission and
 * because they are exported and can be drawn without the wrapper. Both actions come from
 * `useTaskActions`, and `onAfterAction` is handed through to run after them.
 */
import RotateCcw from 'lucide-react-native/icons/rotate-ccw';
import SquareCheck from 'lucide-react-native/icons/square-check';
import Trash from 'lucide-react-native/icons/trash-2';
import type { ReactNode } from 'react';
import { menuParts } from '#/components/layers/MenuParts';
import { type ContextTriggerProps, ResponsiveContextMenu } from '#/components/layers/ResponsiveMenu';
import type { TaskItemMeta } from '../appointments/block/calendarItem';
import { completionLabel } from './TaskCompletionToggle';
import { useTaskWriteGates } from './tasksPermissions';
import { useTaskActions } from './useTaskActions';

type ItemsProps = {
  task: Pick<TaskItemMeta, 'id' | 'description' | 'assigned_organization_member_id'>;
  /**
   * The state before the action: a press stores its opposite, and the label and icon show what the
   * press will do.
   */
  completed: boolean;
  /** Called after an action has been stored. */
  onAfterAction?: () => void;
};

type Props = ItemsProps & {
  /** Gets no props if the member may do nothing with the task: then there is no menu. */
  trigger: (props: Partial<ContextTriggerProps>) => ReactNode;
};

/** The context menu of a task, which completes or deletes it without opening it. */
export function TaskContextMenu({ trigger, ...items }: Props) {
  const { canEdit, canDelete } = useTaskWriteGates(items.task.assigned_organization_member_id);
  // One of the two permissions is enough for a menu; the items then leave out the other action.
  if (!canEdit && !canDelete) return trigger({});
  return (
    <ResponsiveContextMenu label="خيارات المهمة" about={items.task.description ?? undefined} trigger={trigger}>
      <TaskMenuItems {...items} />
    </ResponsiveContextMenu>
  );
}

const { Item, Icon, Label } = menuParts;

export function TaskMenuItems({ task, completed, onAfterAction }: ItemsProps) {
  const { canEdit, canDelete } = useTaskWriteGates(task.assigned_organization_member_id);
  const { setCompleted, askToDelete } = useTaskActions(task.id);
  const toggle = async () => {
    // Waits for the result and skips the callback if it is falsy. Deleting passes the callback on
    // to `askToDelete` instead.
    if (await setCompleted(!completed)) onAfterAction?.();
  };
  return (
    <>
      {canEdit && (
        <Item textValue={completionLabel(completed)} onPress={toggle} testID="toggle-complete">
          <Icon as={completed ? RotateCcw : SquareCheck} />
          <Label>{completionLabel(completed)}</Label>
        </Item>
      )}
      {canDelete && (
        <Item
          textValue="حذف"
          isDestructive
          onPress={() => askToDelete(task.description, onAfterAction)}
          testID="delete"
        >
          <Icon as={Trash} />
          <Label>حذف</Label>
        </Item>
      )}
    </>
  );
}
