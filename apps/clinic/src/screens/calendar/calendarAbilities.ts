import type { Ability } from '@quorvelane/domain/permissions';
import { TASKS_VIEW_ANY_ABILITY } from '#/records/tasks/tasksPermissions';

/** One of these is enough to open the calendar. */
export const CALENDAR_SCREEN_ABILITIES: readonly Ability[] = [
  { on: 'appointments', action: 'read_any' },
  TASKS_VIEW_ANY_ABILITY,
];
