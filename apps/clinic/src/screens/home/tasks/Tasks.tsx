/*
 * Puts together the panel of tasks: the open ones, which can be dragged, then the completed ones
 * and the field for a new one. The rows of the live query become a map by id, because the
 * draggable stack knows only ids and asks for each row by its own. A move comes back from the
 * stack as an order of ids and is stored, after which the live query supplies the new order. The
 * completed tasks scroll the panel through a ref to its scroll view.
 */
import ListTodo from 'lucide-react-native/icons/list-todo';
import { useRef } from 'react';
import { ScrollView } from 'react-native';
import { useDrawnCount } from '#/components/lists/useDrawnCount';
import { DraggableStack } from '#/components/moving/DraggableStack';
import { DraggableWithHandle } from '#/components/moving/DraggableWithHandle';
import { Panel } from '#/components/panels/Panel';
import { tellFailure } from '#/components/tellFailure';
import { useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { useTaskReader } from '#/records/tasks/list/useTaskReader';
import { moveTask } from '#/records/tasks/moveTask';
import { useTasksPermissions, useTaskWriteGates } from '#/records/tasks/tasksPermissions';
import { NothingInPanel } from '../NothingInPanel';
import { PanelTitle } from '../PanelTitle';
import { CompletedTasks } from './CompletedTasks';
import { createBuildTodosQuery } from './createBuildTodosQuery';
import { TaskComposer } from './TaskComposer';
import { type HomeTask, TaskLine } from './TaskLine';

/** The clinic's open tasks, in the order that its members give them, and below them the completed ones. */
export function Tasks() {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { trackEvent } = useTracking();
  const { canAddOwn } = useTasksPermissions();
  const { data, error } = useLiveQuery(createBuildTodosQuery(organizationId, useTaskReader()), 'dashboard:todos');
  // Limits how many rows are drawn: with 40 open tasks and a count of 10, only the first ten reach
  // the stack.
  const drawnCount = useDrawnCount(data?.length ?? 0);
  // A map keeps the order of insertion, so its keys are the ids in the order of the query.
  const drawn = new Map(data?.slice(0, drawnCount).map((task) => [task.id, task]));
  const list = useRef<ScrollView>(null);
  // Without this, a failed read would look like one that is still going on, as both leave the data
  // undefined.
  if (error) throw error;

  const move = async (taskId: string, order: readonly string[]) => {
    // The outcome is returned to the stack, so that it can tell a stored move from a failed one.
    const isStored = await tellFailure(
      'Tasks',
      moveTask(db, { organizationId, taskId, order }),
      'تعذّر تغيير ترتيب المهام',
    );
    // Tracked only once it is stored, unlike a tick, which is tracked at the press.
    if (isStored) trackEvent('task:reordered');
    return isStored;
  };
  // Undefined data means that the tasks are still unread, an empty array that none is open. The
  // note for the empty list gets this difference through isRead. It stands above the completed
  // tasks, which may exist even when no task is open.
  return (
    <Panel className={canAddOwn ? '' : 'pb-0'}>
      <PanelTitle title="المهام" />
      <ScrollView
        ref={list}
        className="-mx-2 max-h-[500px] shrink grow lg:max-h-none"
        contentContainerClassName="grow"
        testID="home-tasks"
      >
        <DraggableStack
          ids={[...drawn.keys()]}
          onMove={move}
          renderRow={(id) => <OpenTask task={drawn.get(id) as HomeTask} />}
        />
        {!data?.length && (
          <NothingInPanel isRead={data !== undefined} name="المهام" emptyText="لا مهام مفتوحة" icon={ListTodo} />
        )}
        <CompletedTasks scrollTo={(y) => list.current?.scrollTo({ y })} />
      </ScrollView>
      {canAddOwn && <TaskComposer />}
    </Panel>
  );
}

/**
 * The handle and the checkbox share one right, so a task that can't be edited can be neither moved
 * nor ticked off.
 */
function OpenTask({ task }: { task: HomeTask }) {
  const { canEdit } = useTaskWriteGates(task.assigned_organization_member_id);
  return (
    <DraggableWithHandle id={task.id} label={task.description ?? ''} disabled={!canEdit} className="h-14">
      <TaskLine task={task} canEdit={canEdit} />
    </DraggableWithHandle>
  );
}
