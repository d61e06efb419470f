/*
 * Picks the mark of an item: a task gets the checkbox component that the caller hands in, and
 * without one it falls back to the plain icon, as other items do. For an appointment that draws
 * nothing.
 */
import type { ComponentType } from 'react';
import { blockTextsOf } from './blockTexts';
import type { CalendarItemMeta, TaskToggleProps } from './calendarItem';
import { EventTypeIcon } from './EventTypeIcon';

type Props = { meta: CalendarItemMeta; color: string; TaskToggle?: ComponentType<TaskToggleProps> };

/** The icon for an item's type; for a task, its checkbox. */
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
