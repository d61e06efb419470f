import type { ComponentType } from 'react';
import { blockTextsOf } from './blockTexts';
import type { CalendarItemMeta, TaskToggleProps } from './calendarItem';
import { EventTypeIcon } from './EventTypeIcon';

type Props = { meta: CalendarItemMeta; color: string; TaskToggle?: ComponentType<TaskToggleProps> };

/** What an item is; a task can be ticked off there. */
export const ItemMark = ({ meta, color, TaskToggle }: Props) =>
  meta.type === 'task' && TaskToggle ? (
    <TaskToggle
      taskId={meta.id}
      name={blockTextsOf(meta).name}
      assignedMemberId={meta.assigned_organization_member_id}
      completedAt={meta.completed_at}
      color={color}
    />
  ) : (
    <EventTypeIcon type={meta.type} color={color} />
  );
