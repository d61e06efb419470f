import { observable } from '@legendapp/state';
import type { AlertButton, AlertOptions } from './Alert';

export type Question = AlertOptions & {
  id: number;
  title: string;
  message?: string;
  buttons: AlertButton[];
  /** Present when a text is asked for. */
  input?: { initial?: string; placeholder?: string };
};

/** Asked one after the other. */
export const questions$ = observable<Question[]>([]);

let count = 0;
export const ask = (question: Omit<Question, 'id'>) => {
  questions$.push({ id: ++count, ...question });
};

/** Closes all of them, without an answer. */
export const dismissQuestions = () => {
  const open = questions$.peek();
  questions$.set([]);
  for (const { onDismiss } of open) onDismiss?.();
};
