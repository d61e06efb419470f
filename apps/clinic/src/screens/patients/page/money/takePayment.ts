/*
 * The permission and the button label for taking a payment.
 */
import type { Ability } from '@quorvelane/domain/permissions';

export const ADD_PAYMENTS: Ability = { on: 'transactions', action: 'add_any' };
export const TAKE_PAYMENT_LABEL = 'قبض دفعة';
