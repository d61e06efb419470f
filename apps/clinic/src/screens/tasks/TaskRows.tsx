/*
 * Renders the clinic's tasks as a long list and decides for each row whether the viewer may change
 * it. The rows, keys and paging callback pass straight on to LongList, while the highlights,
 * search term and edit handler go into the function that renders a row.
 */
import { useCallback } from 'react';
import { LongList } from '#/components/lists/LongList';
import type { Highlights } from '#/library/lists/paging/loadSearchTablePage';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { TaskListRow } from '#/records/tasks/list/TaskListRow';
import type { TaskFormRow } from '#/records/tasks/taskMetaToRow';
import { taskBucketGates, useTasksPermissions } from '#/records/tasks/tasksPermissions';
import { useCompleteTask } from '#/records/tasks/useTaskActions';

type Props = {
  placeKey: string;
  /** Identifies the filters, search and sort order: when it changes, the list scrolls to its top. */
  listKey: string;
  rows: readonly TaskFormRow[];
  highlights: Highlights;
  searchTerm: string;
  onEdit: (task: TaskFormRow, index: number) => void;
  onEndReached: () => void;
};

/**
 * Keys by id rather than by index, so a row stays the same row when sorting or completing tasks
 * moves it.
 */
const keyOf = ({ id }: TaskFormRow) => id;

export function TaskRows({ highlights, searchTerm, onEdit, ...list }: Props) {
  const permissions = useTasksPermissions();
  const viewerMemberId = usePermissionChecker()?.memberId;
  const completeTask = useCompleteTask();
  // Keeps its identity until something that a row shows or calls has changed. A value used inside
  // but left out of the dependencies would leave rows with its old state.
  const renderItem = useCallback(
    ({ item, index }: { item: TaskFormRow; index: number }) => {
      // Asked for each task, since the answer depends on whom it is assigned to. One right covers
      // both editing a task and ticking it off.
      const { canEdit } = taskBucketGates(permissions, item.assigned_organization_member_id, viewerMemberId);
      return (
        <TaskListRow
          task={item}
          index={index}
          searchTerm={searchTerm}
          highlights={highlights[item.id]}
          showEditButton={canEdit}
          onEdit={onEdit}
          canToggleComplete={canEdit}
          onToggleComplete={completeTask}
        />
      );
    },
    [permissions, viewerMemberId, searchTerm, highlights, onEdit, completeTask],
  );
  return <LongList {...list} keyOf={keyOf} renderItem={renderItem} />;
}
