import type { Ability } from '@quorvelane/domain/permissions';

export const ADD_PAYMENTS: Ability = { on: 'transactions', action: 'add_any' };
export const TAKE_PAYMENT_LABEL = 'قبض دفعة';
/** For the floating button of pages on which taking a payment is the main action. */
export const TAKE_PAYMENT_FAB_CLASS = 'bg-success-600 active:bg-success-700';
