import type { Ability } from '@quorvelane/domain/permissions';
import { TASKS_VIEW_ANY_ABILITY } from '#/records/tasks/tasksPermissions';

export const SEE_APPOINTMENTS: Ability = { on: 'appointments', action: 'read_any' };
export const SEE_PAYMENTS: Ability = { on: 'transactions', action: 'read_any' };

/** Each of them opens a panel of the home page. */
export const HOME_ABILITIES: readonly Ability[] = [SEE_APPOINTMENTS, TASKS_VIEW_ANY_ABILITY, SEE_PAYMENTS];
