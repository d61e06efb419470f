/*
 * Asks in the browser's blocking dialog, which labels its buttons itself.
 */
import type { Confirm, Question } from './Confirm';

export type { Confirm, Question };

export const confirm: Confirm = async ({ title, message }) => window.confirm(`${title}\n\n${message}`);
