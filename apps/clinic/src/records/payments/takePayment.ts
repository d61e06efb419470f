import type { Ability } from '@quorvelane/domain/permissions';

export const ADD_PAYMENTS: Ability = { on: 'transactions', action: 'add_any' };
export const TAKE_PAYMENT_LABEL = 'قبض دفعة';
/** Of its floating button, where that is the main one. */
export const TAKE_PAYMENT_FAB_CLASS = 'bg-success-600 active:bg-success-700';
