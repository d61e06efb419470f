/*
 * Pairs the ability to add expenses with the action's Arabic label.
 */
import type { Ability } from '@quorvelane/domain/permissions';

export const ADD_EXPENSES: Ability = { on: 'own_org_expenses', action: 'add' };
export const RECORD_EXPENSE_LABEL = 'تسجيل نفقة';
