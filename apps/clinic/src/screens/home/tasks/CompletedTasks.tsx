/*
 * Shows a button with the number of completed tasks and, while it is unfolded, the tasks
 * themselves. The count has a query of its own. The rows are read by the inner list, which is
 * mounted only while the section is open. When that list is first laid out, it calls back, and the
 * parent is asked to scroll to the place that the section measured for itself.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import { useRef, useState } from 'react';
import { type LayoutChangeEvent, Pressable, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { LegendList } from '#/components/lists/LegendList';
import { ShortList } from '#/components/lists/ShortList';
import { DraggableWithHandleBase } from '#/components/moving/DraggableWithHandleBase';
import { Text } from '#/components/Text';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import { useTaskReader } from '#/records/tasks/list/useTaskReader';
import { useTaskWriteGates } from '#/records/tasks/tasksPermissions';
import { createBuildCompletedCountQuery, createBuildCompletedTodosQuery } from './createBuildTodosQuery';
import { type HomeTask, TaskLine } from './TaskLine';

/**
 * Up to six rows are laid out in full. From the seventh on, the list gets a fixed height and
 * scrolls within it.
 */
const MOST_ROWS = 6;

/** The completed tasks, folded away. A clinic has thousands: they are only counted until somebody unfolds them. */
export function CompletedTasks({ scrollTo }: { scrollTo: (top: number) => void }) {
  const { organizationId } = useOrganization();
  const { numberFormatter } = useLocale();
  const [isOpen, setIsOpen] = useState(false);
  const { data } = useLiveQuery(createBuildCompletedCountQuery(organizationId, useTaskReader()));
  // A count that is not read yet passes for 0, so the button appears only when there is something
  // to unfold.
  const count = data?.[0]?.count ?? 0;
  // The offset is relative to the parent view, so it serves as a scroll position only while this
  // section is a direct child of the scrolled content. It is a ref because a new value needs no
  // redraw.
  const top = useRef(0);
  const measure = ({ nativeEvent }: LayoutChangeEvent) => {
    top.current = nativeEvent.layout.y;
  };
  if (count === 0) return null;
  return (
    <View onLayout={measure}>
      <Pressable
        role="button"
        aria-expanded={isOpen}
        onPress={() => setIsOpen(!isOpen)}
        className="min-h-11 flex-row items-center gap-3 rounded-md px-2 active:bg-background-200 web:hover:bg-background-100 web:focus-visible:-outline-offset-2"
        testID="completed-tasks"
      >
        <Icon as={isOpen ? ChevronDown : ChevronLeft} className="size-4 text-typography-600" />
        <Text className="shrink font-medium text-sm text-typography-600">
          {`المهام المكتملة (${numberFormatter.format(count)})`}
        </Text>
      </Pressable>
      {isOpen && <CompletedList onShown={() => scrollTo(top.current)} />}
    </View>
  );
}

function CompletedList({ onShown }: { onShown: () => void }) {
  const { organizationId } = useOrganization();
  // Layout events come again whenever the size changes, and only the first may scroll, or the page
  // would jump under the reader. Folding unmounts the list, so the next unfolding scrolls again.
  const isShown = useRef(false);
  // The list unfolds below the last open task, which may be out of sight.
  const show = () => {
    if (!isShown.current) onShown();
    isShown.current = true;
  };
  const { data, error } = useLiveQuery(createBuildCompletedTodosQuery(organizationId, useTaskReader()));
  // Thrown while rendering, so that the nearest error boundary shows it.
  if (error) throw error;
  if (!data) return null;
  // A long list needs a bounded height to scroll in: h-84 is 336 pixels at a root font size of 16,
  // which is six rows of 56.
  const isLong = data.length > MOST_ROWS;
  return (
    <View className={isLong ? 'h-84' : ''} onLayout={show}>
      {isLong ? (
        <LegendList
          role="list"
          data={data}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => <CompletedTask task={item} />}
          estimatedItemSize={56}
          // The latest ones are at the end: among them is what somebody ticked off by mistake.
          initialScrollAtEnd
          style={{ flex: 1 }}
        />
      ) : (
        <ShortList>
          {data.map((task) => (
            <CompletedTask key={task.id} task={task} />
          ))}
        </ShortList>
      )}
    </View>
  );
}

/**
 * A component of its own, because the right to edit depends on the task's assignee and a hook
 * can't be called inside a loop.
 */
function CompletedTask({ task }: { task: HomeTask }) {
  const { canEdit } = useTaskWriteGates(task.assigned_organization_member_id);
  return (
    <DraggableWithHandleBase className="h-14 ps-9">
      <TaskLine task={task} canEdit={canEdit} />
    </DraggableWithHandleBase>
  );
}
